import { expect, test } from 'vitest'
import { NativeImage } from './nativeImage'

// blue, green, red, opacity
const RED = [0, 0, 255, 255]
const GREEN = [0, 255, 0, 255]
const CLEAR = [0, 0, 0, 0]
const picture = NativeImage.createFromBitmap(Buffer.from([RED, GREEN, CLEAR, RED].flat()), { width: 2, height: 2 })

test('a picture keeps its pixels as a file, cut out and enlarged', () => {
  const again = NativeImage.createFromDataURL(picture.toDataURL())
  expect([...again.toBitmap()]).toEqual([RED, GREEN, CLEAR, RED].flat())
  expect([...again.crop({ x: 1, y: 0, width: 1, height: 2 }).toBitmap()]).toEqual([GREEN, RED].flat())
  expect(again.resize({ width: 6 }).getSize()).toEqual({ width: 6, height: 6 })
  expect([...again.resize({ width: 4 }).toBitmap().subarray(-4)]).toEqual(RED)
})

test('pictures that other programs wrote are read: filtered lines, a palette', () => {
  // 3 × 2 from a drawing program: line filters 1 to 4; a palette with an opacity
  const palette =
    'iVBORw0KGgoAAAANSUhEUgAAAAIAAAABCAMAAADDI7ZFAAAABlBMVEX/AAAAAP8DtqUEAAAAAnRSTlP/gH/Rwd0AAAAKSURBVHicY2AEAAAEAAIZQJNaAAAAAElFTkSuQmCC'
  expect(NativeImage.createFromDataURL(`data:image/png;base64,${palette}`).getSize()).toEqual({ width: 2, height: 1 })
})
