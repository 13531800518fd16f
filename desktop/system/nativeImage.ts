/*
 * Holds a picture as the bytes of its encoded file, where no bytes mean an empty picture. Cropping
 * and resizing decode the file, work on a bitmap with red first and encode the result into a new
 * picture, so the original stays as it was. Bitmaps that come from or go to the host have blue
 * first and are swapped on the way. JPEG bytes are only carried along: asking them for size,
 * pixels or PNG throws.
 */
import { existsSync, readFileSync } from 'node:fs'
import type { Rectangle, Size } from 'electron'
import { missing } from '../shellObject'
import { crop, resize, type Bitmap } from './bitmap'
import { decodePng, encodePng, isPng } from './png'

/** A picture as its file; pixels are read only when somebody needs them. */
export class NativeImage {
  private template = false

  constructor(private file: Buffer) {}

  static createEmpty = (): NativeImage => new NativeImage(Buffer.alloc(0))
  /** As in the real shell, anything but a PNG or a JPEG gives an empty picture. */
  static createFromBuffer = (file: Buffer): NativeImage =>
    new NativeImage(isPng(file) || isJpeg(file) ? file : Buffer.alloc(0))
  static createFromPath = (path: string): NativeImage =>
    new NativeImage(existsSync(path) ? readFileSync(path) : Buffer.alloc(0))
  /**
   * Takes what follows the first comma as base64; a text without a comma gives an empty picture.
   */
  static createFromDataURL = (url: string): NativeImage =>
    new NativeImage(Buffer.from(url.split(',')[1] ?? '', 'base64'))
  /**
   * Expects 4 bytes a pixel, row by row, with blue first. The swap works on a copy, so the
   * caller's buffer is not changed.
   */
  static createFromBitmap = (data: Buffer, { width, height }: Size): NativeImage =>
    NativeImage.of({ width, height, data: swapRedAndBlue(data) })

  private static of = (bitmap: Bitmap): NativeImage => new NativeImage(encodePng(bitmap))

  isEmpty(): boolean {
    return this.file.length === 0
  }

  getSize(): Size {
    if (this.isEmpty()) return { width: 0, height: 0 }
    // The header chunk comes first in a PNG: 8 bytes of signature, 4 of length and 4 of name put
    // the width at byte 16 and the height at 20. Nothing has to be unpacked for this.
    if (isPng(this.file)) return { width: this.file.readUInt32BE(16), height: this.file.readUInt32BE(20) }
    throw new Error('The stand-in knows the size of PNG pictures only')
  }

  getAspectRatio(): number {
    const { width, height } = this.getSize()
    return width / height
  }

  /** The largest picture counts; what a small or a fine screen would take is not kept apart. */
  addRepresentation({ buffer, dataURL }: { scaleFactor?: number; buffer?: Buffer; dataURL?: string }): void {
    // A buffer goes before a data URL if both are given.
    const added = buffer ?? (dataURL === undefined ? Buffer.alloc(0) : NativeImage.createFromDataURL(dataURL).file)
    // Size here means bytes of the file, not pixels; at equal length the present picture stays.
    if (added.length > this.file.length) this.file = added
  }

  toPNG(): Buffer {
    if (this.isEmpty() || isPng(this.file)) return this.file
    throw new Error('The stand-in can turn no other picture into PNG')
  }

  toJPEG(_quality: number): Buffer {
    // The bytes go out as they came in, so the quality has no effect.
    if (isJpeg(this.file)) return this.file
    throw missing('NativeImage', 'toJPEG')
  }

  toDataURL(): string {
    // `toPNG` throws for a JPEG, so its bytes never go out under the PNG label.
    return `data:image/png;base64,${this.toPNG().toString('base64')}`
  }

  /** Blue, green, red, opacity: the order of the real shell. */
  toBitmap(): Buffer {
    return swapRedAndBlue(decodePng(this.file).data)
  }

  getBitmap(): Buffer {
    return this.toBitmap()
  }

  crop(area: Rectangle): NativeImage {
    return NativeImage.of(crop(decodePng(this.file), area))
  }

  resize(wanted: Partial<Size>): NativeImage {
    // An empty picture has no pixels to decode, and its height of 0 would be a divisor below.
    if (this.isEmpty()) return this
    const { width, height } = this.getSize()
    return NativeImage.of(
      resize(decodePng(this.file), {
        width: wanted.width ?? Math.round((width * (wanted.height ?? height)) / height),
        height: wanted.height ?? Math.round((height * (wanted.width ?? width)) / width),
      }),
    )
  }

  setTemplateImage(template: boolean): void {
    this.template = template
  }

  isTemplateImage(): boolean {
    return this.template
  }
}

const isJpeg = (file: Buffer): boolean => file.subarray(0, 2).equals(Buffer.from([0xff, 0xd8]))

/**
 * Its own inverse, so it serves both directions. It reads from `data` and writes to the copy;
 * within one buffer the first write would destroy the value that the second needs.
 */
function swapRedAndBlue(data: Buffer): Buffer {
  const swapped = Buffer.from(data)
  for (let at = 0; at < data.length; at += 4) {
    swapped[at] = data[at + 2]!
    swapped[at + 2] = data[at]!
  }
  return swapped
}
