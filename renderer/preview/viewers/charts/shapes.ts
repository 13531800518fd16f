import type { CSSProperties } from 'react'
import type { ChartSizes } from './readChart'

/** Where something is drawn, in pixels. */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

export const INK = '#595959'
export const LINE = '#e0e0e0'
/** In pixels, where the file gives no sizes. */
export const USUAL_SIZES: ChartSizes = { title: 15, axes: 12, legend: 12, labels: 12 }
export const TEXT: CSSProperties = {
  display: 'block',
  fontFamily: 'system-ui, sans-serif',
  fill: INK,
}

/** Roughly: Chinese letters are as wide as they are high. */
export const widthOfText = (text: string, size: number): number => {
  let width = 0
  for (const letter of text) width += letter > '\u2e7f' ? size : size * 0.58
  return width
}

/** A line through the points; it breaks where one is missing. */
export function pathThrough(points: ([x: number, y: number] | undefined)[], isSmooth = false): string {
  let path = ''
  points.forEach((point, index) => {
    if (!point) return
    const before = points[index - 1]
    if (!before) path += `M${point.join(' ')}`
    else if (!isSmooth) path += `L${point.join(' ')}`
    else {
      const [first, last] = [points[index - 2] ?? before, points[index + 1] ?? point]
      const bend = (at: [number, number], from: [number, number], to: [number, number], way: number): string =>
        [0, 1].map((axis) => at[axis]! + (way * (to[axis]! - from[axis]!)) / 6).join(' ')
      path += `C${bend(before, first, point, 1)} ${bend(point, before, last, -1)} ${point.join(' ')}`
    }
  })
  return path
}
