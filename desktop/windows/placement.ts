import type { Rectangle, Size } from 'electron'
import { workArea } from '../system/screen'

/** The least and the largest size; zero sets no limit. */
export interface SizeLimits {
  minimum: [number, number]
  maximum: [number, number]
}

export function limit({ x, y, width, height }: Rectangle, { minimum, maximum }: SizeLimits): Rectangle {
  const clamp = (length: number, least: number, most: number): number =>
    Math.min(Math.max(Math.round(length), least), most || Infinity)
  return {
    x: Math.round(x),
    y: Math.round(y),
    width: clamp(width, minimum[0], maximum[0]),
    height: clamp(height, minimum[1], maximum[1]),
  }
}

export function centred({ width, height }: Size): Rectangle {
  const area = workArea()
  return {
    x: area.x + Math.max(0, Math.round((area.width - width) / 2)),
    y: area.y + Math.max(0, Math.round((area.height - height) / 2)),
    width,
    height,
  }
}
