/*
 * Checks pictures by their raw pixel bytes. A tiny picture made here goes through encoding,
 * decoding, cropping and resizing, and a second one, written by Chromium, covers the line filters
 * that the project's own encoder doesn't produce.
 */
import { expect, test } from 'vitest'
import { NativeImage } from './nativeImage'

// blue, green, red, opacity
const RED = [0, 0, 255, 255]
const GREEN = [0, 255, 0, 255]
const CLEAR = [0, 0, 0, 0]
/**
 * Pixels run row by row: red and green above, clear and red below.
 */
const picture = NativeImage.createFromBitmap(Buffer.from([RED, GREEN, CLEAR, RED].flat()), { width: 2, height: 2 })

test('a picture keeps its pixels as a file, cut out and enlarged', () => {
  const again = NativeImage.createFromDataURL(picture.toDataURL())
  expect([...again.toBitmap()]).toEqual([RED, GREEN, CLEAR, RED].flat())
  // Column 1 over both rows: green from above, red from below.
  expect([...again.crop({ x: 1, y: 0, width: 1, height: 2 }).toBitmap()]).toEqual([GREEN, RED].flat())
  // Only the width is given, so the height follows the proportions: 2 × 6 / 2 = 6.
  expect(again.resize({ width: 6 }).getSize()).toEqual({ width: 6, height: 6 })
  expect([...again.resize({ width: 4 }).toBitmap().subarray(-4)]).toEqual(RED)
})

test('a picture that Chromium wrote, with its filtered lines, is read pixel by pixel', () => {
  // a gradient of 8 × 6 from a canvas
  const gradient =
    'iVBORw0KGgoAAAANSUhEUgAAAAgAAAAGCAYAAAD+Bd/7AAAAeklEQVR4AXyOoQ2AMBBFm1IMrcdjKlCIKgQGNsDiGIAwAgk7sAQ7sAQ7IJtb4LjmaEIQqJffn/968soLPK3Fw5W4dxVuvcN1rHGaGxyWFiUYJbxOBJj0YcxM+VcCjV8GXoAmZsFIJLP0IYRHCmHBRi6Bvv0YFN0SS+YNAAD//0ubeAwAAAAGSURBVAMANDU5FYjSSrIAAAAASUVORK5CYII='
  const pixels = NativeImage.createFromDataURL(`data:image/png;base64,${gradient}`).toBitmap()
  // Rows are 8 pixels wide and a pixel takes 4 bytes, so (4, 3) starts at byte (3 × 8 + 4) × 4 =
  // 112.
  const pixelAt = (column: number, row: number) => [...pixels.subarray((row * 8 + column) * 4).subarray(0, 4)]
  expect([pixelAt(0, 0), pixelAt(4, 3), pixelAt(7, 5)]).toEqual([
    [34, 23, 232, 255],
    [64, 118, 108, 255],
    [86, 187, 17, 255],
  ])
})
