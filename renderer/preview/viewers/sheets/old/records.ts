/** Workbooks of the older kind are a row of records: what it is, how long it is, and its bytes. */
import { CFB, type WorkBook } from '@e965/xlsx'

export interface OldRecord {
  id: number
  data: DataView
  /** Where the pieces begin that were joined to the first. */
  joints: number[]
}

export const RECORD = {
  formula: 0x06,
  end: 0x0a,
  externSheet: 0x17,
  font: 0x31,
  workbookWindow: 0x3d,
  object: 0x5d,
  sheet: 0x85,
  encoding: 0x42,
  palette: 0x92,
  numbers: 0xbd,
  blanks: 0xbe,
  richText: 0xd6,
  look: 0xe0,
  pictures: 0xeb,
  drawing: 0xec,
  sharedText: 0xfd,
  sharedTexts: 0xfc,
  blank: 0x201,
  number: 0x203,
  text: 0x204,
  truth: 0x205,
  window: 0x23e,
  shortNumber: 0x27e,
  format: 0x41e,
  begin: 0x809,
} as const
const CONTINUED = 0x3c

/** The records of a workbook; undefined when it lies in no container. */
export function recordsIn(book: WorkBook): Uint8Array | undefined {
  const { cfb } = book as { cfb?: { FullPaths?: unknown } }
  if (!cfb?.FullPaths) return undefined
  const content = (CFB.find(cfb, 'Workbook') ?? CFB.find(cfb, 'Book'))?.content
  return content && Uint8Array.from(content as Uint8Array)
}

/** Long ones go on in further records, which are joined. */
export function readRecords(bytes: Uint8Array, from = 0): OldRecord[] {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const records: { id: number; pieces: Uint8Array[] }[] = []
  let depth = 0
  for (let at = from; at + 4 <= bytes.length;) {
    const [id, length] = [view.getUint16(at, true), view.getUint16(at + 2, true)]
    const data = bytes.subarray(at + 4, at + 4 + length)
    at += 4 + length
    const before = records.at(-1)
    if (id === CONTINUED && before) before.pieces.push(data)
    else records.push({ id, pieces: [data] })
    if (id === RECORD.begin) depth++
    // a part ends with its own end; charts inside of it have theirs
    if (id === RECORD.end && --depth === 0) break
  }
  return records.map(({ id, pieces }) => {
    const [first = new Uint8Array()] = pieces
    const all = pieces.length === 1 ? first : join(pieces)
    let end = 0
    const joints = pieces.slice(0, -1).map(({ length }) => (end += length))
    return { id, data: new DataView(all.buffer, all.byteOffset, all.byteLength), joints }
  })
}

export function join(pieces: readonly Uint8Array[]): Uint8Array {
  const all = new Uint8Array(pieces.reduce((sum, { length }) => sum + length, 0))
  let at = 0
  for (const piece of pieces) {
    all.set(piece, at)
    at += piece.length
  }
  return all
}

export const bytesOf = ({ buffer, byteOffset, byteLength }: DataView): Uint8Array =>
  new Uint8Array(buffer, byteOffset, byteLength)

/** A text whose length stands before it in one byte. */
export function readShortText(data: DataView, at: number): string {
  const [length, isWide] = [data.getUint8(at), (data.getUint8(at + 1) & 1) === 1]
  let text = ''
  for (let index = 0; index < length; index++) {
    const place = at + 2 + (isWide ? index * 2 : index)
    if (place + (isWide ? 1 : 0) >= data.byteLength) break
    text += String.fromCharCode(isWide ? data.getUint16(place, true) : data.getUint8(place))
  }
  return text
}
