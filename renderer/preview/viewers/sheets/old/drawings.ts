import type { Chart } from '../../charts/readChart'
import type { SheetDrawing } from '../readDrawings'
import { bytesOf, join, type OldRecord, RECORD } from './records'

/** Drawings are written in records of their own, which lie in one another. */
const SHAPE = 0xf004
const PICTURE = 0xf007
const SETTINGS = 0xf00b
const PLACE = 0xf010
const IS_HOLDER = 0xf
const PICTURE_TYPES: Record<number, string> = { 0xf01d: 'image/jpeg', 0xf01e: 'image/png' }
/** The setting that says which picture a shape shows. */
const SHOWN_PICTURE = 0x104

interface Inner {
  type: number
  version: number
  data: DataView
}

function readInner(data: DataView, from = 0): Inner[] {
  const found: Inner[] = []
  for (let at = from; at + 8 <= data.byteLength;) {
    const [version, type, length] = [
      data.getUint16(at, true),
      data.getUint16(at + 2, true),
      data.getUint32(at + 4, true),
    ]
    const size = Math.min(length, data.byteLength - at - 8)
    found.push({ type, version, data: new DataView(data.buffer, data.byteOffset + at + 8, size) })
    at += 8 + length
  }
  return found
}

/** Those of a kind, however deep. */
const findInner = (data: DataView, wanted: number): Inner[] =>
  readInner(data).flatMap((one) =>
    one.type === wanted ? [one] : (one.version & 15) === IS_HOLDER ? findInner(one.data, wanted) : [],
  )

/** The pictures of a workbook; undefined for kinds that no browser draws. */
export function readOldPictures(records: readonly OldRecord[]): (Blob | undefined)[] {
  const pieces = records.filter(({ id }) => id === RECORD.pictures).map(({ data }) => bytesOf(data))
  const all = join(pieces)
  return findInner(new DataView(all.buffer), PICTURE).map(({ data }) => {
    if (data.byteLength < 44) return undefined
    const [inner] = readInner(data, 36 + data.getUint8(33))
    const type = inner && PICTURE_TYPES[inner.type]
    if (!type) return undefined
    // one or two fingerprints and a byte stand before the picture
    const start = ((inner.version >> 4) & 1) === 1 ? 33 : 17
    return new Blob([new Uint8Array(bytesOf(inner.data).subarray(start))], { type })
  })
}

/** @param charts in the order in which they come */
export function readOldDrawings(
  records: readonly OldRecord[],
  pictures: readonly (Blob | undefined)[],
  charts: Chart[],
): SheetDrawing[] {
  const all = join(records.filter(({ id }) => id === RECORD.drawing).map(({ data }) => bytesOf(data)))
  const shapes = findInner(new DataView(all.buffer), SHAPE).flatMap(({ data }) => {
    const parts = readInner(data)
    const place = parts.find(({ type }) => type === PLACE)?.data
    return place ? [{ place, picture: pictures[pictureOf(parts) - 1] }] : []
  })
  const objects = records.filter(({ id }) => id === RECORD.object).map(({ data }) => data.getUint16(4, true))
  const left = [...charts]
  return shapes.flatMap(({ place, picture }, index): SheetDrawing[] => {
    const chart = objects[index] === CHART ? left.shift() : undefined
    if (!chart && !picture) return []
    const corner = (at: number) => {
      const [column, x, row, y] = [0, 2, 4, 6].map((step) => place.getUint16(at + step, true)) as [
        number,
        number,
        number,
        number,
      ]
      // counted in parts of the cell; ordinary ones are so large
      return { column, row, x: (x / 1024) * 64, y: (y / 256) * 20 }
    }
    return [{ from: corner(2), to: corner(10), width: 0, height: 0, name: '', chart, picture }]
  })
}

const CHART = 5

function pictureOf(parts: Inner[]): number {
  const settings = parts.find(({ type }) => type === SETTINGS)
  const count = (settings?.version ?? 0) >> 4
  for (let index = 0; settings && index < count && index * 6 + 6 <= settings.data.byteLength; index++)
    if ((settings.data.getUint16(index * 6, true) & 0x3fff) === SHOWN_PICTURE)
      return settings.data.getUint32(index * 6 + 2, true)
  return 0
}
