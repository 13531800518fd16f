/*
 * Draws slanted text on a small transparent tile and repeats that tile over a full canvas.
 */
import type { WaterMarkOptions } from '../types/media'

const TILE = { width: 400, height: 200 }
const SIZE = { width: 1920, height: 1080 }
const SLOPE = (-20 * Math.PI) / 180

function createCanvas(size: { width: number; height: number }) {
  const canvas = Object.assign(document.createElement('canvas'), size)
  return { canvas, pen: canvas.getContext('2d')! }
}

/** The text again and again, to be laid over a shared screen. */
export function createWaterMarkImage({ fontSize, fontType, fontColor }: WaterMarkOptions, text: string) {
  const tile = createCanvas(TILE)
  tile.pen.rotate(SLOPE)
  tile.pen.font = `${fontSize}px ${fontType}`
  tile.pen.fillStyle = fontColor
  tile.pen.textBaseline = 'middle'
  // The rotation moves this start to about (31, 85) on the tile. Text rises from there, so beyond
  // roughly 247 pixels it runs out at the top edge.
  tile.pen.fillText(text, 0, 90)

  const { canvas, pen } = createCanvas(SIZE)
  pen.fillStyle = pen.createPattern(tile.canvas, 'repeat')!
  pen.fillRect(0, 0, SIZE.width, SIZE.height)
  return canvas
}
