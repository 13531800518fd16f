import type { CSSProperties } from 'react'
import type { ChartSizes } from './readChart'

/** Where something is drawn, in pixels. */
export interface Box {
  left: number
  top: number
  right: number
  bottom: number
}

/** Where a figure stands on an axis, in pixels. */
export type Place = (value: number) => number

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

export type Point = [x: number, y: number]

/** Of many points in a column of pixels only the first, the last and the outermost show. */
export function thinOut(points: (Point | undefined)[]): (Point | undefined)[] {
  const kept: (Point | undefined)[] = []
  for (let from = 0, to = 0; from < points.length; from = to) {
    const column = points[from] && Math.floor(points[from]![0])
    let [lowest, highest] = [from, from]
    for (to = from + 1; to < points.length; to++) {
      const point = points[to]
      if ((point && Math.floor(point[0])) !== column) break
      if (!point) continue
      if (point[1] < points[lowest]![1]) lowest = to
      if (point[1] > points[highest]![1]) highest = to
    }
    const seen = new Set([from, Math.min(lowest, highest), Math.max(lowest, highest), to - 1])
    for (const index of seen) kept.push(points[index])
  }
  return kept
}

/** A line through the points; it breaks where one is missing. */
export function pathThrough(points: (Point | undefined)[], isSmooth = false): string {
  let path = ''
  points.forEach((point, index) => {
    if (!point) return
    const before = points[index - 1]
    if (!before) path += `M${point.join(' ')}`
    else if (!isSmooth) path += `L${point.join(' ')}`
    else {
      const [first, last] = [points[index - 2] ?? before, points[index + 1] ?? point]
      const bend = (at: Point, from: Point, to: Point, way: number): string =>
        [0, 1].map((axis) => at[axis]! + (way * (to[axis]! - from[axis]!)) / 6).join(' ')
      path += `C${bend(before, first, point, 1)} ${bend(point, before, last, -1)} ${point.join(' ')}`
    }
  })
  return path
}
