/** What the reader of tables leaves out of workbooks of the older kind. */
import type { WorkBook } from '@e965/xlsx'
import { ACCENTS, readTheme } from '../../office/colors'
import type { ChartData } from '../../charts/readChart'
import { isFrom1904 } from '../cells'
import { readArea, type WorkbookParts } from '../workbookParts'
import { readOldCharts } from './charts'
import { readOldDrawings, readOldPictures } from './drawings'
import { readOldCellLooks, readOldFonts, readOldFormats, readOldLooks } from './looks'
import { readOldRuns } from './richText'
import { readRecords, RECORD, recordsIn } from './records'

const [ONE_CELL, AREA] = [0x1a, 0x1b]
const HAS_GRID = 2

export function readOldParts(book: WorkBook, mostRows: number): WorkbookParts {
  const bytes = recordsIn(book)
  // Without records of the older kind there is nothing to add, and the empty parts leave the book
  // as it was read.
  if (!bytes) return { looks: [], formats: [], openSheet: 0, sheets: new Map() }
  const records = readRecords(bytes)
  // Pictures lie in the records of the workbook, not of a sheet, so they are read once and shared
  // by the sheets.
  const pictures = readOldPictures(records)
  const theme = readTheme(undefined)
  const accents = ACCENTS.map((name) => theme[name]!)
  const places = records.find(({ id }) => id === RECORD.externSheet)?.data

  /** What stands in the cells to which a chart refers. */
  const cellsAt = (reference: DataView): ChartData => {
    // the same reference is written in three ways
    const kind = reference.byteLength > 6 ? reference.getUint8(0) & 0x1f : 0
    // 0x3b, 0x5b and 0x7b all come down to 0x1b, an area. Anything else, or a reference too short
    // for a cell, yields no points, and readOldCharts drops a series without values.
    if (!places || (kind !== ONE_CELL && kind !== AREA)) return { points: [] }
    // The reference names an entry of the table, not a sheet. Entries of six bytes follow a count
    // of two, with the sheet in their second field: entry 1 is read at 2 + 6 + 2 = 10.
    const sheet = places.getUint16(2 + reference.getUint16(1, true) * 6 + 2, true)
    const at = (offset: number): number => reference.getUint16(offset, true) & 0x3fff
    // An area lists both rows before both columns; a single cell serves as both of its corners.
    const [top, bottom, left, right] = kind === AREA ? [at(3), at(5), at(7), at(9)] : [at(3), at(3), at(5), at(5)]
    return readArea(book.Sheets[book.SheetNames[sheet] ?? ''], { top, bottom, left, right })
  }

  // Each sheet record gives the byte at which that sheet's own records begin. Names are matched by
  // position, so this order must be that of SheetNames.
  const starts = records.filter(({ id }) => id === RECORD.sheet).map(({ data }) => data.getUint32(0, true))
  const fonts = readOldFonts(records)
  const parts = starts.map((start, index) => ({
    name: book.SheetNames[index] ?? '',
    sheet: book.Sheets[book.SheetNames[index] ?? ''],
    records: readRecords(bytes, start),
  }))
  return {
    looks: readOldLooks(records, fonts),
    readRuns: readOldRuns(records, parts, fonts),
    formats: readOldFormats(records),
    openSheet: records.find(({ id }) => id === RECORD.workbookWindow)?.data.getUint16(10, true) ?? 0,
    sheets: new Map(
      parts.map(({ name, records: inside }) => {
        // A sheet without this record shows its grid.
        const view = inside.find(({ id }) => id === RECORD.window)?.data
        return [
          name,
          {
            cellLooks: readOldCellLooks(inside, mostRows),
            // Drawings and charts are read only when asked for. Both come from the same records,
            // as charts are handed to their shapes in order.
            readDrawings: () =>
              readOldDrawings(inside, pictures, readOldCharts(inside, accents, cellsAt, isFrom1904(book))),
            hasGrid: !view || (view.getUint16(0, true) & HAS_GRID) > 0,
          },
        ]
      }),
    ),
  }
}
