/*
 * Creates, crops and resizes bitmaps whose rows follow each other without padding, so that a pixel
 * starts at (row * width + column) * 4. Results have buffers of their own.
 */
import type { Rectangle, Size } from 'electron'

/** Pixels, four bytes each: red, green, blue, opacity. */
export interface Bitmap extends Size {
  data: Buffer
}

export const newBitmap = ({ width, height }: Size): Bitmap => ({
  width,
  height,
  data: Buffer.alloc(width * height * 4),
})

export function crop(bitmap: Bitmap, { x, y, width, height }: Rectangle): Bitmap {
  // An area that reaches beyond the right or lower edge is cut there, so the result can be smaller
  // than asked.
  const result = newBitmap({ width: Math.min(width, bitmap.width - x), height: Math.min(height, bitmap.height - y) })
  for (let row = 0; row < result.height; row++) {
    // In a bitmap 10 wide, x 2 and y 1 start at (1 * 10 + 2) * 4 = 48.
    const start = ((y + row) * bitmap.width + x) * 4
    bitmap.data.copy(result.data, row * result.width * 4, start, start + result.width * 4)
  }
  return result
}

/** Takes the nearest pixel: enough for icons and previews that only tests look at. */
export function resize(bitmap: Bitmap, size: Size): Bitmap {
  const result = newBitmap(size)
  for (let row = 0; row < size.height; row++)
    for (let column = 0; column < size.width; column++) {
      const fromRow = Math.floor((row * bitmap.height) / size.height)
      const fromColumn = Math.floor((column * bitmap.width) / size.width)
      const start = (fromRow * bitmap.width + fromColumn) * 4
      bitmap.data.copy(result.data, (row * size.width + column) * 4, start, start + 4)
    }
  return result
}
