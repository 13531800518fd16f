/** Before workbooks had one encoding for all, each was written in that of its country. The reader of tables leaves such texts in their bytes. */
import type { WorkBook } from '@e965/xlsx'
import { rowsOf } from '../cells'
import { readRecords, RECORD, recordsIn } from './records'

/** By the numbers under which the files name them. */
const ENCODINGS: Record<number, string> = { 932: 'shift_jis', 936: 'gb18030', 949: 'euc-kr', 950: 'big5' }
/** Many programs of the country name none. */
const USUAL = 936
const FIRST_WITH_ONE_ENCODING = 0x600

/** @param data the file: older ones are nothing but their records */
export function readNationalLetters(book: WorkBook, data: Uint8Array): void {
  const [start, ...others] = readRecords(recordsIn(book) ?? data)
  if (!start || start.data.getUint16(0, true) >= FIRST_WITH_ONE_ENCODING) return
  const named = others.find(({ id }) => id === RECORD.encoding)?.data.getUint16(0, true)
  const encoding = ENCODINGS[named ?? USUAL]
  if (!encoding) return

  const decoder = new TextDecoder(encoding)
  const read = (text: string): string =>
    /^[\0-\u00ff]*[\u0080-\u00ff]/.test(text)
      ? decoder.decode(Uint8Array.from(text, (letter) => letter.charCodeAt(0)))
      : text
  book.SheetNames.forEach((name, index) => {
    const sheet = book.Sheets[name]
    const known = read(name)
    if (sheet && known !== name) {
      delete book.Sheets[name]
      book.Sheets[known] = sheet
      book.SheetNames[index] = known
    }
    for (const cell of rowsOf(sheet).flatMap((cells) => Object.values(cells ?? [])))
      if (cell.t === 's') Object.assign(cell, { v: read(String(cell.v)), w: cell.w && read(cell.w) })
  })
}
