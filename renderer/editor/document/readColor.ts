import { memoize } from 'lodash-es'

/** Any colour of CSS as it looks on white paper, in three channels from 0 to 255. Null: it is transparent, or no colour. */
export const readColor = memoize((color: string): { channels: number[]; isOpaque: boolean } | null => {
  const brush = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!
  brush.fillStyle = 'transparent' // stays if the colour can't be read
  brush.fillStyle = color
  brush.fillRect(0, 0, 1, 1)
  const [red = 0, green = 0, blue = 0, alpha] = brush.getImageData(0, 0, 1, 1).data
  if (!alpha) return null
  const channels = [red, green, blue].map((channel) => Math.round(255 - ((255 - channel) * alpha) / 255))
  return { channels, isOpaque: alpha === 255 }
})
