/** What the user draws on the frozen screen. All rules work on plain values; `drawMarks.ts` paints them. */
import type { Point, Region } from './region'

export type Tool = 'rectangle' | 'ellipse' | 'arrow' | 'brush' | 'text' | 'mosaic'

export interface Mark {
  id: number
  tool: Tool
  /** Two opposite corners, both ends of an arrow, the way of a brush, or where a text begins. */
  points: Point[]
  colour: string
  /** Width of its lines. */
  size: number
  text?: string
  /** Room for a text, to the edge of the region in which it was begun: there its lines break. */
  room?: number
}

const REACH = 6
const LINE_HEIGHT = 1.4

export const fontSizeOf = ({ size }: Mark): number => 10 + size * 3
export const fontOf = (mark: Mark): string => `${fontSizeOf(mark)}px/${LINE_HEIGHT} system-ui, sans-serif`

const brokenLines = new WeakMap<Mark, string[]>()

/** As the field shows them in which the text is written. */
export function linesOf(mark: Mark): string[] {
  const lines = brokenLines.get(mark) ?? (mark.text ?? '').split('\n').flatMap((line) => breakLine(line, mark))
  brokenLines.set(mark, lines)
  return lines
}

const signs = new Intl.Segmenter()

/** Between any two signs, and blanks need room, too. */
function breakLine(text: string, mark: Mark): string[] {
  if (mark.room === undefined) return [text]
  const context = new OffscreenCanvas(1, 1).getContext('2d')!
  context.font = fontOf(mark)
  const lines = ['']
  for (const { segment } of signs.segment(text)) {
    const longer = lines.at(-1)! + segment
    if (longer === segment || context.measureText(longer).width <= mark.room) lines[lines.length - 1] = longer
    else lines.push(segment)
  }
  return lines
}
export const lineHeightOf = (mark: Mark): number => fontSizeOf(mark) * LINE_HEIGHT

export function boxOf(mark: Mark): Region {
  const { points, tool } = mark
  const [xs, ys] = [points.map(({ x }) => x), points.map(({ y }) => y)]
  const [x, y] = [Math.min(...xs), Math.min(...ys)]
  if (tool !== 'text') return { x, y, width: Math.max(...xs) - x, height: Math.max(...ys) - y }
  // Chinese characters are as wide as high, others about half as wide
  const widthOf = (line: string): number =>
    Array.from(line).reduce<number>((sum, character) => sum + (character > '⺀' ? 1 : 0.6), 0)
  const width = Math.max(...linesOf(mark).map(widthOf)) * fontSizeOf(mark)
  return { x, y, width, height: linesOf(mark).length * lineHeightOf(mark) }
}

const within = ({ x, y, width, height }: Region, point: Point, reach: number): boolean =>
  point.x >= x - reach && point.x <= x + width + reach && point.y >= y - reach && point.y <= y + height + reach

function distance(point: Point, from: Point, to: Point): number {
  const [right, down] = [to.x - from.x, to.y - from.y]
  const length = right ** 2 + down ** 2
  const share = length && Math.min(Math.max(((point.x - from.x) * right + (point.y - from.y) * down) / length, 0), 1)
  return Math.hypot(point.x - from.x - share * right, point.y - from.y - share * down)
}

/**
 * Whether a press with the chosen tool takes the mark: shapes by their lines, so that something can be drawn inside them.
 * A mosaic stays over what it hides while one draws on it.
 */
export function hits(mark: Mark, point: Point, chosen: Tool): boolean {
  const reach = REACH + mark.size / 2
  const box = boxOf(mark)
  if (!within(box, point, reach)) return false
  switch (mark.tool) {
    case 'text':
      return true
    case 'mosaic':
      return chosen === 'mosaic'
    case 'rectangle':
      return !within(box, point, -reach)
    case 'ellipse': {
      const [across, down] = [box.width / 2, box.height / 2]
      const from = Math.hypot(
        (point.x - box.x - across) / Math.max(across, 1),
        (point.y - box.y - down) / Math.max(down, 1),
      )
      return Math.abs(from - 1) * Math.min(across, down) <= reach
    }
    case 'arrow':
    case 'brush':
      return mark.points.some((to, index) => distance(point, mark.points[index - 1] ?? to, to) <= reach)
  }
}

/** Where a mark can be pulled. */
export function gripsOf({ tool, points: [from, to] }: Mark): Point[] {
  if (tool === 'brush' || tool === 'text' || !from || !to) return []
  if (tool === 'arrow') return [from, to]
  return [from, to, { x: from.x, y: to.y }, { x: to.x, y: from.y }]
}

export function pullMark(mark: Mark, grip: number, { x, y }: Point): Mark {
  const [from, to] = mark.points as [Point, Point]
  const pulled = [
    [{ x, y }, to],
    [from, { x, y }],
    [
      { x, y: from.y },
      { x: to.x, y },
    ],
    [
      { x: from.x, y },
      { x, y: to.y },
    ],
  ][grip]
  return { ...mark, points: pulled ?? mark.points }
}

export const moveMark = (mark: Mark, right: number, down: number): Mark => ({
  ...mark,
  points: mark.points.map(({ x, y }) => ({ x: x + right, y: y + down })),
})

/** Nothing but a click: no mark. */
export const isVisible = (mark: Mark): boolean => {
  const { width, height } = boxOf(mark)
  return mark.tool === 'text' ? Boolean(mark.text?.trim()) : width + height > 3
}
