import type { Fill, Line } from '../office/fills'
import type { SlideTable } from './readTable'
import { SlideTextView } from './SlideTextView'

const colorOf = (fill?: Fill): string | undefined =>
  fill?.kind === 'color' ? fill.color : fill?.kind === 'gradient' ? fill.stops[0]?.color : undefined

const border = (line?: Line): string | undefined => line && `${Math.max(1, line.width)}px solid ${line.color}`

export function SlideTableView({ table: { widths, rows } }: { table: SlideTable }) {
  return (
    <table
      style={{ borderCollapse: 'collapse', tableLayout: 'fixed', width: widths.reduce((sum, width) => sum + width, 0) }}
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
                  background: colorOf(fill),
                  verticalAlign: { start: 'top', center: 'middle', end: 'bottom' }[text?.anchor ?? 'start'],
                  borderTop: border(lines.top),
                  borderRight: border(lines.right),
                  borderBottom: border(lines.bottom),
                  borderLeft: border(lines.left),
                }}
              >
                {text && <SlideTextView text={text} isBold={isBold} />}
              </td>
            ))}
          </tr>
        ))}
      </tbody>
    </table>
  )
}
