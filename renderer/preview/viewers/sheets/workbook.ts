/** Reads tables. Runs in a worker: a large one takes seconds. */
import { type ParsingOptions, read, type WorkBook } from '@e965/xlsx'
import { decodeText } from '../decodeText'
import { UnreadableFile } from '../failure'
import { unpackAll } from '../office/unpack'
import type { CellLook } from './cellLooks'
import { adoptFormats, type Cell, isFrom1904, readRow, rowsOf } from './cells'
import { describeSheet } from './describeSheet'
import type { SheetDrawing } from './readDrawings'
import { readNationalLetters } from './old/nationalLetters'
import { readOldParts } from './old/readOldParts'
import { dropStaleResults } from './old/staleResults'
import { readCsv } from './readCsv'
import { readParts, type WorkbookParts } from './workbookParts'
import { fillResults } from './fillResults'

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
  /** How many formulas have no result, neither in the file nor worked out. */
  missingResults: number
  /** Non-empty cells, row by row. */
  rows: (sheet: number, from: number, to: number) => Cell[][]
}

const PACKED = [0x50, 0x4b]
/** Older ones: in a container, and before there were any. */
const OLD = [
  [0xd0, 0xcf, 0x11, 0xe0],
  [0x09, 0x00],
  [0x09, 0x02],
  [0x09, 0x04],
  [0x09, 0x08],
]
const startsWith = (data: Uint8Array, bytes: number[]): boolean => bytes.every((byte, index) => data[index] === byte)
const isOld = (data: Uint8Array): boolean => OLD.some((bytes) => startsWith(data, bytes))

/** Unpacked, in bytes: only their first rows are read. */
const MOST_UNPACKED = 300 * 1024 * 1024

/**
 * Files are what they hold, whatever their names say.
 * @param worksOut false: formulas without results stay empty
 */
export async function readWorkbook(data: Uint8Array, extension: string, worksOut = true): Promise<Workbook> {
  const isPacked = startsWith(data, PACKED)
  const content = isPacked ? await unpackAll(data, MOST_UNPACKED) : data
  const book = parse(content, extension)
  if (isOld(content)) {
    readNationalLetters(book, content)
    dropStaleResults(book)
  }
  const missingResults = await fillResults(
    book,
    worksOut ? () => readTables(content, { cellNF: true, cellText: false }) : undefined,
  )

  const visible = book.SheetNames.filter((_name, index) => !book.Workbook?.Sheets?.[index]?.Hidden)
  const sheets = visible.map((name) => ({ name, sheet: book.Sheets[name]! }))
  const rows = sheets.map(({ sheet }) => rowsOf(sheet))
  const { looks, fills, formats, readRuns, openSheet, sheets: parts } = readPartsOf(book, isPacked)
  const looksOf = (sheet: number): number[][] => parts.get(visible[sheet] ?? '')?.cellLooks ?? []
  // open documents say themselves what each cell shows
  if (!book.bookType?.endsWith('ods'))
    rows.forEach((cells, index) => adoptFormats(cells, looksOf(index), formats, isFrom1904(book)))
  return {
    sheets: sheets.map(({ name, sheet }) =>
      describeSheet({ name, sheet, parts: parts.get(name), looks, mostRows: MOST_ROWS }),
    ),
    openSheet: Math.max(0, visible.indexOf(book.SheetNames[openSheet] ?? '')),
    looks,
    missingResults,
    rows: (sheet, from, to) =>
      (rows[sheet] ?? [])
        .slice(from, to)
        .map((row, index) => readRow(row, looksOf(sheet)[from + index], fills, readRuns)),
  }
}

/** Without its letters a table can still be read. */
function readPartsOf(book: WorkBook, isPacked: boolean): WorkbookParts {
  try {
    return (isPacked ? readParts : readOldParts)(book, MOST_ROWS)
  } catch (error) {
    console.warn('The looks of a workbook could not be read:', error)
    return { looks: [], formats: [], openSheet: 0, sheets: new Map() }
  }
}

function parse(data: Uint8Array, extension: string): WorkBook {
  if (startsWith(data, PACKED) || isOld(data))
    return readTables(data, { cellStyles: true, cellNF: true, bookFiles: true, sheetRows: MOST_ROWS })
  if (extension === 'xlsx') throw new UnreadableFile('damaged')
  const text = decodeText(data)
  if (extension === 'csv') return readCsv(text, MOST_ROWS)
  // many sites name their lists so
  if (/^\s*</.test(text)) return readTables(text, { type: 'string', raw: true, sheetRows: MOST_ROWS })
  // oxlint-disable-next-line no-control-regex -- they tell texts from all else
  if (/[\0-\x08]/.test(text.slice(0, 1000))) throw new UnreadableFile('damaged')
  return readCsv(text, MOST_ROWS)
}

function readTables(data: Uint8Array | string, options: ParsingOptions = {}): WorkBook {
  try {
    return read(data, { dense: true, cellHTML: false, sheetStubs: true, ...options })
  } catch (error) {
    // the reader tells it in words only
    if (/password|encrypt/i.test(String(error))) throw new UnreadableFile('locked')
    throw error
  }
}
