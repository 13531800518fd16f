/** Reads tables. Runs in a worker: a large one takes seconds. */
import { read, SSF, type CellObject, type ColInfo, type WorkSheet } from '@e965/xlsx'
import { decodeText } from '../decodeText'
import { UnreadableFile } from '../failure'

/** More rows than that are left out. */
export const MOST_ROWS = 5000

export interface SheetArea {
  top: number
  left: number
  bottom: number
  right: number
}

/** What the page must know of a sheet before it draws any of it. */
export interface SheetInfo {
  name: string
  rowCount: number
  columnCount: number
  /** How many rows the file has. */
  allRows: number
  /** In pixels; 0 where hidden. */
  widths: number[]
  /** Of rows that differ from the others. */
  heights: [row: number, pixels: number][]
  merges: SheetArea[]
}

export interface Cell {
  column: number
  text: string
  /** Like "#3a6ea5". */
  fill?: string
  /** A figure or a date: it stands at the right. */
  isNumber?: boolean
}

export interface Workbook {
  sheets: SheetInfo[]
  /** It holds charts or pictures, which aren't shown. */
  hasDrawings: boolean
  /** Non-empty cells, row by row. */
  rows: (sheet: number, from: number, to: number) => Cell[][]
}

const WIDTH = 88
const PACKED = [0x50, 0x4b]
const CONTAINER = [0xd0, 0xcf, 0x11, 0xe0]
const startsWith = (data: Uint8Array, bytes: number[]): boolean => bytes.every((byte, index) => data[index] === byte)

export function readWorkbook(data: Uint8Array, extension: string): Workbook {
  // the reader takes any bytes for a table
  if (extension === 'xlsx' && !startsWith(data, PACKED))
    throw new UnreadableFile(startsWith(data, CONTAINER) ? 'locked' : 'damaged')
  const book = parse(data, extension)
  const visible = book.SheetNames.filter((_name, index) => !book.Workbook?.Sheets?.[index]?.Hidden)
  const sheets = visible.map((name) => ({ name, sheet: book.Sheets[name]! }))
  const rows = sheets.map(({ sheet }) => rowsOf(sheet))
  const files: string[] = (book as { keys?: string[] }).keys ?? []
  return {
    sheets: sheets.map(({ name, sheet }) => describe(name, sheet)),
    hasDrawings: files.some((name) => /(^|\/)xl\/(charts|media)\//.test(name)),
    rows: (sheet, from, to) => (rows[sheet] ?? []).slice(from, to).map((row) => readRow(row)),
  }
}

function parse(data: Uint8Array, extension: string) {
  const options = {
    dense: true,
    cellStyles: true,
    cellNF: true,
    cellHTML: false,
    bookFiles: true,
    sheetRows: MOST_ROWS,
  }
  // as text: numbers and dates stay as they were written, and formulas do nothing
  if (extension === 'csv') return read(decodeText(data), { ...options, type: 'string', raw: true })
  try {
    return read(data, options)
  } catch (error) {
    // the reader tells it in words only
    if (/password|encrypt/i.test(String(error))) throw new UnreadableFile('locked')
    throw error
  }
}

/** Empty rows may be missing in the reader's list. */
const rowsOf = (sheet?: WorkSheet): (CellObject[] | undefined)[] => Array.from(sheet?.['!data'] ?? [])

function describe(name: string, sheet: WorkSheet): SheetInfo {
  const rows = rowsOf(sheet)
  const merges = (sheet['!merges'] ?? []).map(({ s, e }) => ({ top: s.r, left: s.c, bottom: e.r, right: e.c }))
  const most = (counts: number[]): number => counts.reduce((one, other) => Math.max(one, other), 0)
  const rowCount = Math.min(MOST_ROWS, most([rows.length, ...merges.map(({ bottom }) => bottom + 1)]))
  const columnCount = most([...rows.map((row) => row?.length ?? 0), ...merges.map(({ right }) => right + 1)])
  const [, end = ''] = (sheet['!fullref'] ?? sheet['!ref'] ?? '').split(':')
  const columns: (ColInfo | undefined)[] = sheet['!cols'] ?? []
  return {
    name,
    rowCount,
    columnCount,
    allRows: Math.max(rowCount, Number(/\d+$/.exec(end)?.[0] ?? 0)),
    widths: Array.from({ length: columnCount }, (_, index) => widthOf(columns[index]) ?? fitWords(rows, index)),
    heights: (sheet['!rows'] ?? []).flatMap((row, index) =>
      row?.hidden ? [[index, 0]] : row?.hpx ? [[index, Math.round(row.hpx * 1.2)]] : [],
    ),
    merges,
  }
}

/** The file counts in a narrower type. */
const widthOf = (column?: ColInfo): number | undefined =>
  column?.hidden ? 0 : column?.wpx ? Math.min(600, Math.round(column.wpx * 1.25)) : undefined

/** Wide enough for what stands in the first rows. */
function fitWords(rows: (CellObject[] | undefined)[], column: number): number {
  const widths = rows.slice(0, 100).map((row) => {
    const text = row?.[column] ? textOf(row[column]) : ''
    // Chinese letters are twice as wide
    return 14 + text.slice(0, 50).replaceAll(/[\u3000-\uffff]/g, 'mm').length * 7.5
  })
  return Math.min(320, Math.max(WIDTH, ...widths))
}

const readRow = (row: CellObject[] = []): Cell[] =>
  [...row.entries()].flatMap(([column, cell]) => {
    if (!cell) return []
    const text = textOf(cell)
    const fill = fillOf(cell)
    if (!text && !fill) return []
    return [{ column, text, ...(fill && { fill }), ...((cell.t === 'n' || cell.t === 'd') && { isNumber: true }) }]
  })

const fillOf = ({ s }: CellObject): string | undefined =>
  s?.patternType === 'solid' && s.fgColor?.rgb ? `#${String(s.fgColor.rgb).slice(-6)}` : undefined

function textOf({ w, v, z }: CellObject): string {
  if (w !== undefined) return w
  if (v === undefined || v === null) return ''
  try {
    // the reader gives up where a format holds such characters as they are
    return SSF.format(String(z).replaceAll(/(?<!")[¥￥€元年月日时分秒]+(?!")/g, '"$&"'), v)
  } catch {
    return String(v)
  }
}
