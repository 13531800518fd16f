import type { CellObject, ColInfo, WorkSheet } from '@e965/xlsx'
import type { CellLook } from './cellLooks'
import { rowsOf, textOf } from './cells'
import { ROW_HEIGHT, SCALE } from './layout'
import type { SheetDrawing } from './readDrawings'
import type { SheetInfo } from './workbook'
import type { SheetParts } from './workbookParts'

const WIDTH = 88
const POINT = 4 / 3
const LAST_ROWS = [65_536, 1_048_576]
/** Of ordinary cells, in the file's pixels. */
const [LEAST_WIDTH, LEAST_HEIGHT] = [64, 20]

interface Facts {
  name: string
  sheet: WorkSheet
  /** Undefined in older files. */
  parts?: SheetParts
  looks: CellLook[]
  /** Further ones are left out. */
  mostRows: number
}

/** Measures a sheet. */
export function describeSheet({ name, sheet, parts, looks, mostRows }: Facts): SheetInfo {
  const { cellLooks = [], hasGrid = true } = parts ?? {}
  const drawings = drawingsOf(parts)
  const rows = rowsOf(sheet)
  const merges = (sheet['!merges'] ?? []).map(({ s, e }) => ({ top: s.r, left: s.c, bottom: e.r, right: e.c }))
  const most = (counts: number[]): number => counts.reduce((one, other) => Math.max(one, other), 0)
  const ends = drawings.map(({ from, to, width, height }) => ({
    row: to?.row ?? from.row + Math.ceil(height / LEAST_HEIGHT),
    column: to?.column ?? from.column + Math.ceil(width / LEAST_WIDTH),
  }))
  const rowCount = Math.min(
    mostRows,
    most([rows.length, ...merges.map(({ bottom }) => bottom + 1), ...ends.map(({ row }) => row + 2)]),
  )
  const columnCount = most([
    ...rows.map((row) => row?.length ?? 0),
    ...merges.map(({ right }) => right + 1),
    ...ends.map(({ column }) => column + 1),
  ])
  // the reader names it where it has left out some; the last row that a sheet can have says nothing
  const [, end = '0'] = /(\d+)$/.exec(sheet['!fullref'] ?? '') ?? []
  const lastRow = rowCount < mostRows && LAST_ROWS.includes(Number(end)) ? 0 : Number(end)
  const columns: (ColInfo | undefined)[] = sheet['!cols'] ?? []
  const widths = Array.from({ length: columnCount }, (_, index) => {
    const given = widthOf(columns[index])
    // figures are never cut: what is left of them would be another figure
    return given === undefined
      ? Math.max(WIDTH, fitWords(rows, index))
      : given && Math.max(given, fitWords(rows, index, true))
  })
  // cells that take several never make their rows higher
  const merged = new Set(merges.map(({ top, left }) => `${top}/${left}`))
  const lookAlone = (row: number): number[] =>
    cellLooks[row]?.map((look, column) => (merged.has(`${row}/${column}`) ? 0 : look)) ?? []
  return {
    name,
    rowCount,
    columnCount,
    allRows: Math.max(rowCount, lastRow),
    widths,
    heights: Array.from({ length: rowCount }, (_, index): [number, number] => {
      // in points: the reader's pixels are the same figure
      const { hidden, hpt } = (sheet['!rows'] ?? [])[index] ?? {}
      const given = hidden ? 0 : hpt && Math.round(hpt * POINT * SCALE)
      return [index, given ?? heightOf(rows[index], lookAlone(index), looks, widths)]
    }).filter(([, height]) => height !== ROW_HEIGHT),
    merges,
    drawings,
    hasGrid,
    isChart: sheet['!type'] === 'chart',
  }
}

/** Without them a table can still be read. */
function drawingsOf(parts?: SheetParts): SheetDrawing[] {
  try {
    return parts?.readDrawings() ?? []
  } catch (error) {
    console.warn('The charts and pictures of a sheet could not be read:', error)
    return []
  }
}

/** Of a row that was left to find its own height: its highest cell decides. */
function heightOf(row: CellObject[] = [], lookOf: number[] = [], looks: CellLook[], widths: number[]): number {
  let height = ROW_HEIGHT
  lookOf.forEach((index, column) => {
    const { fontSize = 13, whiteSpace, standing } = looks[index] ?? {}
    const size = Number(fontSize)
    if (!row[column] || (size <= 15 && !whiteSpace && !standing)) return
    const lines = textOf(row[column]).split('\n')
    if (standing) {
      const longest = Math.max(...lines.map(lettersIn))
      height = Math.max(height, Math.min(500, Math.ceil(longest * size * 0.62 + 12)))
      return
    }
    const room = (widths[column] ?? WIDTH) - 12
    const count = whiteSpace
      ? lines.reduce((sum, line) => sum + Math.max(1, Math.ceil((lettersIn(line) * size * 0.56) / room)), 0)
      : 1
    height = Math.max(height, Math.min(500, Math.ceil(count * size * 1.35 + 6)))
  })
  return height
}

/** Chinese letters are twice as wide. */
const lettersIn = (text: string): number => text.replaceAll(/[\u3000-\uffff]/g, 'mm').length

/** The file counts in a narrower type. */
const widthOf = (column?: ColInfo): number | undefined =>
  column?.hidden ? 0 : column?.wpx ? Math.min(600, Math.round(column.wpx * SCALE)) : undefined

/** Wide enough for what stands in the first rows, and in the last: there are the sums. */
function fitWords(rows: (CellObject[] | undefined)[], column: number, onlyFigures = false): number {
  const widths = [...rows.slice(0, 100), ...rows.slice(100).slice(-100)].map((row) => {
    const cell = row?.[column]
    const text = cell && (!onlyFigures || cell.t === 'n') ? textOf(cell) : ''
    return 14 + Math.round(lettersIn(text.slice(0, 50)) * 8.3)
  })
  return Math.min(320, Math.max(0, ...widths))
}
