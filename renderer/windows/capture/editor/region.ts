/** The selected part of the screen, in the screen's logical pixels. */
export interface Point {
  x: number
  y: number
}
export interface Size {
  width: number
  height: number
}
export interface Region extends Point, Size {}

const between = (value: number, least: number, most: number): number =>
  Math.min(Math.max(Math.round(value), least), most)

/** From one corner to the opposite one, within the screen. */
export function spanRegion(from: Point, to: Point, screen: Size): Region {
  const [left, right] = [from.x, to.x].map((x) => between(x, 0, screen.width)).toSorted((a, b) => a - b) as [
    number,
    number,
  ]
  const [top, bottom] = [from.y, to.y].map((y) => between(y, 0, screen.height)).toSorted((a, b) => a - b) as [
    number,
    number,
  ]
  return { x: left, y: top, width: right - left, height: bottom - top }
}

export const moveRegion = (region: Region, right: number, down: number, screen: Size): Region => ({
  ...region,
  x: between(region.x + right, 0, screen.width - region.width),
  y: between(region.y + down, 0, screen.height - region.height),
})

export const EDGES = ['n', 'e', 's', 'w', 'ne', 'se', 'sw', 'nw'] as const
export type Edge = (typeof EDGES)[number]

/** Pulls an edge or a corner; pulled over the opposite one, the region turns over. */
export function pullRegion({ x, y, width, height }: Region, edge: Edge, to: Point, screen: Size): Region {
  const [right, bottom] = [x + width, y + height]
  const from = { x: edge.includes('w') ? right : x, y: edge.includes('n') ? bottom : y }
  const pulled = { x: /[ew]/.test(edge) ? to.x : right, y: /[ns]/.test(edge) ? to.y : bottom }
  return spanRegion(from, pulled, screen)
}

/** The pixels of the picture that lie in the region; `scale` is how many there are to a logical pixel. */
export function pixelsOf({ x, y, width, height }: Region, scale: number): Region {
  const [left, top] = [Math.round(x * scale), Math.round(y * scale)]
  return {
    x: left,
    y: top,
    width: Math.round((x + width) * scale) - left,
    height: Math.round((y + height) * scale) - top,
  }
}

const GAP = 10

/** Under the region, right edges aligned; in it where the screen ends. */
export function placeToolbar(region: Region, toolbar: Size, screen: Size): Point {
  const x = Math.min(Math.max(region.x + region.width - toolbar.width, 0), screen.width - toolbar.width)
  const y = region.y + region.height + GAP
  return { x, y: y > screen.height - toolbar.height ? screen.height - toolbar.height - GAP : y }
}
