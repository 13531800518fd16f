import type { Rectangle, Size } from 'electron'
import { workArea } from '../system/screen'

/** The least and the largest size; zero sets no limit. */
export interface SizeLimits {
  minimum: [number, number]
  maximum: [number, number]
}

/** No least size is larger than the work area: what lies below that can't be reached. */
export function limit({ x, y, width, height }: Rectangle, { minimum, maximum }: SizeLimits): Rectangle {
  const area = workArea()
  const clamp = (length: number, least: number, most: number): number =>
    Math.min(Math.max(Math.round(length), least), most || Infinity)
  return {
    x: Math.round(x),
    y: Math.round(y),
    width: clamp(width, Math.min(minimum[0], area.width), maximum[0]),
    height: clamp(height, Math.min(minimum[1], area.height), maximum[1]),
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
