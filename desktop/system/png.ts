/*
 * Turns PNG files into bitmaps of 4 bytes a pixel, red first, and back. Reading splits the file
 * into chunks, inflates the joined image data, undoes the line filters and widens each supported
 * colour type to red, green, blue and opacity. Writing takes a simpler way, with one colour type,
 * unfiltered lines and a single data chunk. Checksums are written but not compared when reading.
 */
import { deflateSync, inflateSync, crc32 } from 'node:zlib'
import { newBitmap, type Bitmap } from './bitmap'

const SIGNATURE = Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a])
/** Bytes a pixel for the colour types: grey, colour, palette, grey with opacity, colour with opacity. */
const BYTES: Record<number, number> = { 0: 1, 2: 3, 3: 1, 4: 2, 6: 4 }

export const isPng = (file: Buffer): boolean => file.subarray(0, SIGNATURE.length).equals(SIGNATURE)

/** Reads PNG files of 8 bits without interlacing: what Chromium and icon tools write. */
export function decodePng(file: Buffer): Bitmap {
  const { IHDR: header, IDAT: body, PLTE: palette = Buffer.alloc(0), tRNS: opacities } = readChunks(file)
  if (!isPng(file) || !header || !body) throw new Error('This is no PNG file')
  const bitmap = newBitmap({ width: header.readUInt32BE(0), height: header.readUInt32BE(4) })
  const colourType = header.readUInt8(9)
  const size = BYTES[colourType]
  // Byte 8 of the header is the bit depth, byte 9 the colour type and byte 12 the interlacing. A
  // colour type that `BYTES` doesn't list leaves `size` undefined and is refused here too.
  if (header.readUInt8(8) !== 8 || header.readUInt8(12) !== 0 || !size)
    throw new Error('The stand-in reads PNG files of 8 bits without interlacing only')

  const pixels = removeFilters(inflateSync(body), bitmap.width * size, size)
  // The two positions move at different speeds: `from` by the bytes a pixel has in the file, `to`
  // by the 4 it has in the bitmap.
  for (let from = 0, to = 0; to < bitmap.data.length; from += size, to += 4) {
    const first = pixels[from]!
    if (colourType === 3) {
      // The pixel is an index into the palette of 3 bytes a colour: index 2 copies bytes 6 to 8.
      palette.copy(bitmap.data, to, first * 3, first * 3 + 3)
      // The list of opacities may be shorter than the palette or absent; colours beyond it are
      // opaque.
      bitmap.data[to + 3] = opacities?.[first] ?? 255
    } else {
      const isGrey = colourType === 0 || colourType === 4
      bitmap.data[to] = first
      bitmap.data[to + 1] = isGrey ? first : pixels[from + 1]!
      bitmap.data[to + 2] = isGrey ? first : pixels[from + 2]!
      // Types 4 and 6 carry opacity as the last byte of the pixel.
      bitmap.data[to + 3] = colourType >= 4 ? pixels[from + size - 1]! : 255
    }
  }
  return bitmap
}

export function encodePng({ width, height, data }: Bitmap): Buffer {
  const header = Buffer.alloc(13)
  header.writeUInt32BE(width, 0)
  header.writeUInt32BE(height, 4)
  // 8 bits and colour type 6, which is colour with opacity. The three bytes after them stay 0:
  // standard compression, standard filtering, no interlacing.
  header.set([8, 6], 8)
  // Each line has one byte in front for its filter number. `Buffer.alloc` leaves it 0, meaning
  // unfiltered, so only the pixels are copied in. A 2 × 2 picture takes 2 × (2 × 4 + 1) = 18
  // bytes.
  const lines = Buffer.alloc(height * (width * 4 + 1))
  for (let row = 0; row < height; row++)
    data.copy(lines, row * (width * 4 + 1) + 1, row * width * 4, (row + 1) * width * 4)
  return Buffer.concat([SIGNATURE, chunk('IHDR', header), chunk('IDAT', deflateSync(lines)), chunk('IEND')])
}

function chunk(name: string, content = Buffer.alloc(0)): Buffer {
  // The checksum covers the name and the content but not the length, so these two are joined
  // first.
  const named = Buffer.concat([Buffer.from(name), content])
  const [length, checksum] = [Buffer.alloc(4), Buffer.alloc(4)]
  length.writeUInt32BE(content.length)
  checksum.writeUInt32BE(crc32(named))
  return Buffer.concat([length, named, checksum])
}

/** Parts of the same name are one text. */
function readChunks(file: Buffer): Record<string, Buffer> {
  const chunks: Record<string, Buffer> = {}
  // Length, name and checksum take 12 bytes around the content; a remainder shorter than that is
  // no chunk and ends the loop.
  for (let at = SIGNATURE.length; at + 12 <= file.length;) {
    const length = file.readUInt32BE(at)
    const name = file.toString('latin1', at + 4, at + 8)
    const content = file.subarray(at + 8, at + 8 + length)
    // Image data may be spread over several IDAT chunks that form one compressed stream, so they
    // must be joined in file order before inflating.
    chunks[name] = chunks[name] ? Buffer.concat([chunks[name], content]) : content
    at += length + 12
  }
  return chunks
}

/** Each line begins with the number of a filter that took its neighbours away. */
function removeFilters(lines: Buffer, lineLength: number, size: number): Buffer {
  const rows = lines.length / (lineLength + 1)
  const pixels = Buffer.alloc(rows * lineLength)
  for (let row = 0; row < rows; row++) {
    const filter = lines[row * (lineLength + 1)]
    const from = row * (lineLength + 1) + 1
    const to = row * lineLength
    for (let column = 0; column < lineLength; column++) {
      // Neighbours are taken from pixels already restored, which is why the loops must run from
      // top to bottom and left to right. "Left" is the same colour one pixel back, hence `size`
      // and not 1. Outside the picture a neighbour counts as 0.
      const left = column < size ? 0 : pixels[to + column - size]!
      const up = row === 0 ? 0 : pixels[to + column - lineLength]!
      const corner = column < size || row === 0 ? 0 : pixels[to + column - lineLength - size]!
      // The buffer keeps only the low 8 bits, which is the wrapping that PNG filters rely on: 200
      // + 100 is stored as 44.
      pixels[to + column] = lines[from + column]! + predict(filter, left, up, corner)
    }
  }
  return pixels
}

/**
 * Filter 4 takes the neighbour closest to left + up - corner, and on a tie left goes before up and
 * up before corner. With left 10, up 20 and corner 12 the estimate is 18; the distances are 8, 2
 * and 6, so up is taken. Other numbers add nothing.
 */
function predict(filter: number | undefined, left: number, up: number, corner: number): number {
  if (filter === 1) return left
  if (filter === 2) return up
  if (filter === 3) return (left + up) >> 1
  if (filter !== 4) return 0
  const [toLeft, toUp, toCorner] = [Math.abs(up - corner), Math.abs(left - corner), Math.abs(left + up - 2 * corner)]
  if (toLeft <= toUp && toLeft <= toCorner) return left
  return toUp <= toCorner ? up : corner
}
