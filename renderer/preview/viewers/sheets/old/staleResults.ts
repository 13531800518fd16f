/** Programs that write workbooks of the older kind leave their formulas to whoever opens them, and 0 or nothing stands for each result. */
import type { CellObject, WorkBook } from '@e965/xlsx'
import { rowsOf } from '../cells'
import { readRecords, RECORD, recordsIn } from './records'

/** Where they stand in the record of a formula, and which one means "calculate on load". */
const FLAGS = 14
const IS_ASKED_FOR = 2

const isEmptyResult = ({ f, F, v }: CellObject): boolean => (f ?? F) !== undefined && (v === 0 || v === '')

/** Takes such results away. */
export function dropStaleResults(book: WorkBook): void {
  const cells = book.SheetNames.flatMap((name) => rowsOf(book.Sheets[name]).flatMap((row) => Object.values(row ?? [])))
  const bytes = cells.some(isEmptyResult) ? recordsIn(book) : undefined
  if (!bytes) return
  const starts = readRecords(bytes).filter(({ id }) => id === RECORD.sheet)
  const formulas = starts.flatMap(({ data: start }, index) => {
    const rows = rowsOf(book.Sheets[book.SheetNames[index] ?? ''])
    return readRecords(bytes, start.getUint32(0, true)).flatMap(
      ({ id, data }): { cell: CellObject; flags: number }[] => {
        const isFormula = id === RECORD.formula && data.byteLength > FLAGS
        const cell = isFormula ? rows[data.getUint16(0, true)]?.[data.getUint16(2, true)] : undefined
        return cell ? [{ cell, flags: data.getUint16(FLAGS, true) }] : []
      },
    )
  })
  // some say nothing, and have an empty text everywhere
  const hasNone = formulas.every(({ cell }) => cell.v === '')
  for (const { cell, flags } of formulas)
    if (hasNone || ((flags & IS_ASKED_FOR) > 0 && isEmptyResult(cell)))
      Object.assign(cell, { t: 'z', v: undefined, w: undefined })
}
