import type { Frame, Size } from './frame'

/** The service reads nothing smaller. */
const SMALLEST = 50

/** What the frame shows, as a picture of its size; a tiny one stands in the middle of a larger, transparent one. */
export async function cutOut(photo: HTMLImageElement, shown: Size, { x, y, dx, dy }: Frame): Promise<File> {
  const [width, height] = [Math.round(dx), Math.round(dy)]
  const canvas = new OffscreenCanvas(Math.max(width, SMALLEST), Math.max(height, SMALLEST))
  const scale = photo.naturalWidth / shown.width
  const left = Math.round((canvas.width - width) / 2)
  const top = Math.round((canvas.height - height) / 2)
  canvas.getContext('2d')!.drawImage(photo, x * scale, y * scale, dx * scale, dy * scale, left, top, width, height)
  return new File([await canvas.convertToBlob()], '题目.png', { type: 'image/png' })
}
