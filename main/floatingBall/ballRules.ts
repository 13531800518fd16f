/** Where the ball and its menu are, and where it glides to: all in pixels of the screen, over plain records. */
import type { Display, Point, Rectangle } from 'electron'
import type { NearTopInfo, PointerPlace } from '../../shared/channels/floatingBall'

const BALL = 40
const MENU_HEIGHT = 98
const GAP = 6
const MENU_BELOW_DISTANCE = 170
const NEAR_TOP_DISTANCE = 200
/** Nearer to its edge than that, the ball counts as there. */
const CLOSE_ENOUGH = 5

/** The ball is in the middle; a menu has its place above and below it. */
export const FLOATING_BALL_LAYOUT = { width: BALL + 20, height: BALL + 2 * (MENU_HEIGHT + GAP) } as const

type DisplayFacts = Pick<Display, 'bounds'>
export interface Displays<D extends DisplayFacts = DisplayFacts> {
  all: D[]
  primary: D
}

const ballTop = MENU_HEIGHT + GAP
const holds = ({ x, y, width, height }: Rectangle, point: Point): boolean =>
  point.x >= x && point.x < x + width && point.y >= y && point.y < y + height

export function isInBall(cursor: Point, window: Point): boolean {
  const centre = { x: window.x + FLOATING_BALL_LAYOUT.width / 2, y: window.y + ballTop + BALL / 2 }
  return Math.hypot(cursor.x - centre.x, cursor.y - centre.y) <= BALL / 2
}

/** Where the menu is when it shows. It reaches to the ball's middle, so that no way between the two leaves both. */
export function isInMenu(cursor: Point, window: Point, displayTop: number): boolean {
  const { width, height } = FLOATING_BALL_LAYOUT
  const reach = height / 2
  const y = window.y - displayTop < MENU_BELOW_DISTANCE ? window.y + reach : window.y
  return holds({ x: window.x, y, width, height: reach }, cursor)
}

/** The menu counts only for a pointer that comes from the ball, until it has left both. */
export function nextPlace(before: PointerPlace, inBall: boolean, inMenuArea: boolean): PointerPlace {
  if (inBall) return 'ball'
  return before !== 'away' && inMenuArea ? 'menu' : 'away'
}

export const displayAt = <D extends DisplayFacts>(corner: Point, { all, primary }: Displays<D>): D =>
  all.find(({ bounds }) => holds(bounds, corner)) ?? primary

/** The display with the middle of the bounds, else the one at that end of the desktop. */
export function getDisplayForBounds<D extends DisplayFacts>(area: Rectangle, { all, primary }: Displays<D>): D {
  const middle = { x: area.x + area.width / 2, y: area.y + area.height / 2 }
  const holding = all.find(({ bounds }) => holds(bounds, middle))
  if (holding || all.length === 0) return holding ?? primary
  const rightEdge = ({ bounds }: D): number => bounds.x + bounds.width
  const leftmost = all.reduce((best, one) => (one.bounds.x < best.bounds.x ? one : best))
  const rightmost = all.reduce((best, one) => (rightEdge(one) > rightEdge(best) ? one : best))
  if (middle.x < leftmost.bounds.x) return leftmost
  return middle.x >= rightEdge(rightmost) ? rightmost : primary
}

export function computeSnapTarget(window: Rectangle, direction: 'left' | 'right' | 'auto', displays: Displays): Point {
  const { bounds } = getDisplayForBounds(window, displays)
  const isLeft = direction === 'auto' ? window.x < bounds.x + bounds.width / 2 : direction === 'left'
  return {
    x: isLeft ? bounds.x : bounds.x + bounds.width - window.width,
    y: Math.floor(Math.max(bounds.y, Math.min(window.y, bounds.y + bounds.height - window.height))),
  }
}

export const isAtEdge = (window: Point, target: Point): boolean => Math.abs(window.x - target.x) < CLOSE_ENOUGH

export const easeOutQuart = (time: number): number => 1 - (1 - time) ** 4

export function nearTopOf(window: Point, displayTop: number): NearTopInfo {
  const distanceFromTop = window.y - displayTop
  return { isNearTop: distanceFromTop < NEAR_TOP_DISTANCE, windowY: window.y, displayTop, distanceFromTop }
}

export function unionOf(displays: DisplayFacts[]) {
  const edges = displays.map(({ bounds }) => bounds)
  const minX = Math.min(...edges.map(({ x }) => x))
  const minY = Math.min(...edges.map(({ y }) => y))
  const maxX = Math.max(...edges.map(({ x, width }) => x + width))
  const maxY = Math.max(...edges.map(({ y, height }) => y + height))
  return { minX, minY, maxX, maxY, width: maxX - minX, height: maxY - minY }
}
