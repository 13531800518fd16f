/*
 * Draws a table as one or several HTML tables that look like one. The rows are cut into pieces,
 * which then appear step by step, all with the same column widths, so that their columns line up.
 * Cells bring fill, borders, merging and text, which SlideTextView draws.
 */
import { memo, useMemo } from 'react'
import type { Fill, Line } from '../office/fills'
import type { SlideTable } from './readTable'
import { SlideTextView } from './SlideTextView'
import { useSteps } from '../../../shell/useSteps'

/**
 * A cell is painted with one plain colour, so a gradient is reduced to its first stop; other fills
 * leave the cell without background.
 */
const colorOf = (fill?: Fill): string | undefined =>
  fill?.kind === 'color' ? fill.color : fill?.kind === 'gradient' ? fill.stops[0]?.color : undefined

/**
 * Lines thinner than a pixel are drawn with a whole one: 0.4 becomes 1, 2.5 stays.
 */
const border = (line?: Line): string | undefined => line && `${Math.max(1, line.width)}px solid ${line.color}`

/** Browsers lay out a table as a whole: larger ones become several, one below the other. */
const MOST_CELLS = 150

const withoutTop = (row: SlideTable['rows'][number]): SlideTable['rows'][number] => ({
  ...row,
  cells: row.cells.map((cell) => ({ ...cell, lines: { ...cell.lines, top: undefined } })),
})

/**
 * A piece ends only between rows, once it holds 150 cells or more. With 40 cells per row the count
 * goes 40, 80, 120, 160, so the fifth row begins the next piece.
 */
function cutTable(rows: SlideTable['rows']): SlideTable['rows'][] {
  const pieces: SlideTable['rows'][] = []
  // Starts full, so that the first row opens a piece; otherwise at(-1) would find none.
  let count = Infinity
  /** Rows into which cells from above still reach. */
  let open = 0
  for (const [index, row] of rows.entries()) {
    if (count < MOST_CELLS || open > 0) pieces.at(-1)!.push(row)
    else {
      // the line between two rows is drawn once
      const hasLine = rows[index - 1]?.cells.some(({ lines }) => lines.bottom)
      pieces.push([hasLine ? withoutTop(row) : row])
      count = 0
    }
    count += row.cells.length
    // A cell over 3 rows sets this to 2, and the next two rows lower it to 1 and 0. Until then no
    // cut is made, as a rowSpan can't reach into another table.
    open = Math.max(open - 1, ...row.cells.map((cell) => cell.rows - 1))
  }
  return pieces
}

export function SlideTableView({ table: { widths, rows } }: { table: SlideTable }) {
  const pieces = useMemo(() => cutTable(rows), [rows])
  const count = useSteps(pieces.length, 1)
  return pieces.slice(0, count).map((piece, index) => <TablePiece key={index} widths={widths} rows={piece} />)
}

const TablePiece = memo(function TablePiece({ widths, rows }: SlideTable) {
  return (
    <table
      style={{
        position: 'relative',
        borderCollapse: 'collapse',
        tableLayout: 'fixed',
        width: widths.reduce((sum, width) => sum + width, 0),
      }}
    >
      <colgroup>
        {widths.map((width, index) => (
          <col key={index} style={{ width }} />
        ))}
      </colgroup>
      <tbody>
        {rows.map(({ height, cells }, row) => (
          <tr key={row} style={{ height }}>
            {cells.map(({ text, fill, lines, columns, rows: span, isBold }, index) => (
              <td
                key={index}
                colSpan={columns}
                rowSpan={span}
                style={{
                  padding: 0,
                  fontWeight: isBold ? 700 : undefined,
                  background: colorOf(fill),
                  verticalAlign: { start: 'top', center: 'middle', end: 'bottom' }[text?.anchor ?? 'start'],
                  borderTop: border(lines.top),
                  borderRight: border(lines.right),
                  borderBottom: border(lines.bottom),
                  borderLeft: border(lines.left),
                }}
              >
                {text && <SlideTextView text={text} />}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  )
})
