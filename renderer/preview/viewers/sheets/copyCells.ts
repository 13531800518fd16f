import type { Cell } from './cells'
import { doMeet, isWithin, layOut } from './layout'
import type { SheetArea, SheetInfo } from './workbook'

/** What other programs take, by its type. */
export type CopiedCells = Record<string, string>

/** Of more cells there is only text: the page stands still while the clipboard takes the markup. */
const MOST_IN_TABLE = 100_000

/**
 * Writes cells as offices do: a line for each row with tabs between columns, and a table. Hidden rows and columns stay out.
 * @param rows those of the area
 */
export function copyCells(rows: readonly (readonly Cell[])[], area: SheetArea, info: SheetInfo): CopiedCells {
  const { tops, lefts } = layOut(info)
  const shownRows = shownOf(tops, area.top, area.bottom)
  const columns = shownOf(lefts, area.left, area.right)
  const merges = info.merges
    .filter((merge) => doMeet(merge, area))
    .map((merge) => ({
      ...merge,
      rows: shownOf(tops, merge.top, merge.bottom),
      columns: shownOf(lefts, merge.left, merge.right),
    }))
  const lines: string[] = []
  const tableRows: string[] = []
  const hasTable = shownRows.length * columns.length <= MOST_IN_TABLE
  for (const row of shownRows) {
    const inRow = merges.filter(({ top, bottom }) => top <= row && bottom >= row)
    const cells = new Map(rows[row - area.top]?.map((cell) => [cell.column, cell]))
    const shown = columns.map((column) => {
      const merge = inRow.length > 0 ? inRow.find((one) => isWithin(one, row, column)) : undefined
      if (!merge) return { cell: cells.get(column) }
      // its words stand in the first cell, which may be hidden
      const isFirst = merge.rows[0] === row && merge.columns[0] === column
      return {
        merge,
        cell: isFirst ? rows[merge.top - area.top]?.find((one) => one.column === merge.left) : undefined,
        isFirst,
      }
    })
    lines.push(shown.map(({ cell }) => quoted(cell?.text ?? '')).join('\t'))
    if (!hasTable) continue
    const written = shown.map(({ cell, merge, isFirst }) => {
      if (!merge) return tableCell(cell)
      return isFirst ? tableCell(cell, ` rowspan="${merge.rows.length}" colspan="${merge.columns.length}"`) : ''
    })
    tableRows.push(`<tr>${written.join('')}</tr>`)
  }
  return {
    'text/plain': lines.join('\n'),
    ...(hasTable && { 'text/html': `<meta charset="utf-8"><table cellpadding="5">${tableRows.join('\n')}</table>` }),
  }
}

const shownOf = (edges: Float64Array, from: number, to: number): number[] =>
  Array.from({ length: to - from + 1 }, (_, step) => from + step).filter((index) => edges[index + 1]! > edges[index]!)

const quoted = (text: string): string => (/[\t\n]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text)

/** Offices would make a figure or a formula of a text that looks like one, and a row of each line, if nothing told them. */
function tableCell({ text, isNumber }: Partial<Cell> = {}, spans = ''): string {
  const look = text && !isNumber ? ` sdnum="1033;0;@" style='mso-number-format:"\\@"'` : ''
  const words = (text ?? '')
    .replaceAll('&', '&amp;')
    .replaceAll('<', '&lt;')
    .replaceAll('\n', '<br style="mso-data-placement:same-cell">')
  return `<td${spans}${look}>${words}</td>`
}
