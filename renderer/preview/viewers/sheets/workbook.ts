/** Reads tables. Runs in a worker: a large one takes seconds. */
import { read, type WorkBook } from '@e965/xlsx'
import { decodeText } from '../decodeText'
import { UnreadableFile } from '../failure'
import { checkPacked } from '../office/unpack'
import type { CellLook } from './cellLooks'
import { type Cell, readRow, rowsOf } from './cells'
import { describeSheet } from './describeSheet'
import type { SheetDrawing } from './readDrawings'
import { readOldParts } from './old/readOldParts'
import { readCsv } from './readCsv'
import { readParts, type WorkbookParts } from './workbookParts'

/** More rows than that are left out. */
const MOST_ROWS = 5000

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
  drawings: SheetDrawing[]
  /** Lines between all cells. */
  hasGrid: boolean
  /** A chart takes the place of cells. */
  isChart: boolean
}

export interface Workbook {
  sheets: SheetInfo[]
  /** The one that was open when the file was saved. */
  openSheet: number
  looks: CellLook[]
  /** Non-empty cells, row by row. */
  rows: (sheet: number, from: number, to: number) => Cell[][]
}

const PACKED = [0x50, 0x4b]
const CONTAINER = [0xd0, 0xcf, 0x11, 0xe0]
const startsWith = (data: Uint8Array, bytes: number[]): boolean => bytes.every((byte, index) => data[index] === byte)

/** Unpacked, in bytes: only their first rows are read. */
const MOST_UNPACKED = 300 * 1024 * 1024

/** Throws for workbooks that would fill the memory. */
export async function checkWorkbook(data: Uint8Array): Promise<void> {
  if (startsWith(data, PACKED)) await checkPacked(data, MOST_UNPACKED)
}

export function readWorkbook(data: Uint8Array, extension: string): Workbook {
  // the reader takes any bytes for a table
  if (extension === 'xlsx' && !startsWith(data, PACKED))
    throw new UnreadableFile(startsWith(data, CONTAINER) ? 'locked' : 'damaged')
  const book = parse(data, extension)
  const visible = book.SheetNames.filter((_name, index) => !book.Workbook?.Sheets?.[index]?.Hidden)
  const sheets = visible.map((name) => ({ name, sheet: book.Sheets[name]! }))
  const rows = sheets.map(({ sheet }) => rowsOf(sheet))
  const { looks, fills, openSheet, sheets: parts } = readPartsOf(book, extension)
  return {
    sheets: sheets.map(({ name, sheet }) =>
      describeSheet({ name, sheet, parts: parts.get(name), looks, mostRows: MOST_ROWS }),
    ),
    openSheet: Math.max(0, visible.indexOf(book.SheetNames[openSheet] ?? '')),
    looks,
    rows: (sheet, from, to) => {
      const cellLooks = parts.get(visible[sheet] ?? '')?.cellLooks ?? []
      return (rows[sheet] ?? []).slice(from, to).map((row, index) => readRow(row, cellLooks[from + index], fills))
    },
  }
}

/** Without its letters, charts and pictures a table can still be read. */
function readPartsOf(book: WorkBook, extension: string): WorkbookParts {
  try {
    return (extension === 'xls' ? readOldParts : readParts)(book, MOST_ROWS)
  } catch (error) {
    console.warn('The looks of a workbook could not be read:', error)
    return { looks: [], openSheet: 0, sheets: new Map() }
  }
}

function parse(data: Uint8Array, extension: string) {
  if (extension === 'csv') return readCsv(decodeText(data), MOST_ROWS)
  const options = {
    dense: true,
    cellStyles: true,
    cellNF: true,
    cellHTML: false,
    bookFiles: true,
    sheetRows: MOST_ROWS,
  }
  try {
    return read(data, options)
  } catch (error) {
    // the reader tells it in words only
    if (/password|encrypt/i.test(String(error))) throw new UnreadableFile('locked')
    throw error
  }
}
