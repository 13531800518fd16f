/** The frame that is cut out of a photo, in pixels of the photo as it is shown. */
export interface Frame {
  x: number
  y: number
  dx: number
  dy: number
}

export interface Size {
  width: number
  height: number
}

type Side = 'top' | 'bottom' | 'left' | 'right'
/** What a drag changes: the frame's place, or some of its sides. */
export type Grip = 'move' | readonly Side[]

const TOLERANCE = 8
const SMALLEST = 10

const clamp = (value: number, from: number, to: number): number => Math.min(Math.max(value, from), Math.max(from, to))

/** What the pointer holds there. Corners come first, then the middles of the sides, then the inside. */
export function gripAt({ x, y, dx, dy }: Frame, point: { x: number; y: number }): Grip | undefined {
  const isNear = (atX: number, atY: number): boolean =>
    Math.abs(point.x - atX) <= TOLERANCE && Math.abs(point.y - atY) <= TOLERANCE
  const [right, bottom, middle, centre] = [x + dx, y + dy, y + dy / 2, x + dx / 2]
  if (isNear(x, y)) return ['top', 'left']
  if (isNear(right, y)) return ['top', 'right']
  if (isNear(x, bottom)) return ['bottom', 'left']
  if (isNear(right, bottom)) return ['bottom', 'right']
  if (isNear(centre, y)) return ['top']
  if (isNear(centre, bottom)) return ['bottom']
  if (isNear(x, middle)) return ['left']
  if (isNear(right, middle)) return ['right']
  const isInside = point.x >= x && point.x <= right && point.y >= y && point.y <= bottom
  return isInside ? 'move' : undefined
}

/** The frame after the pointer has moved by `byX` and `byY`. It never leaves the photo. */
export function dragFrame(frame: Frame, grip: Grip, byX: number, byY: number, { width, height }: Size): Frame {
  let { x, y, dx, dy } = frame
  if (grip === 'move') return { dx, dy, x: clamp(x + byX, 0, width - dx), y: clamp(y + byY, 0, height - dy) }
  for (const side of grip) {
    if (side === 'right') dx = clamp(dx + byX, SMALLEST, width - x)
    if (side === 'bottom') dy = clamp(dy + byY, SMALLEST, height - y)
    if (side === 'left') {
      const left = clamp(x + byX, 0, x + dx - SMALLEST)
      dx += x - left
      x = left
    }
    if (side === 'top') {
      const top = clamp(y + byY, 0, y + dy - SMALLEST)
      dy += y - top
      y = top
    }
  }
  return { x, y, dx, dy }
}

const cursors: Record<string, string> = {
  move: 'move',
  top: 'ns-resize',
  bottom: 'ns-resize',
  left: 'ew-resize',
  right: 'ew-resize',
  'top,left': 'nwse-resize',
  'bottom,right': 'nwse-resize',
  'top,right': 'nesw-resize',
  'bottom,left': 'nesw-resize',
}
export const cursorOf = (grip?: Grip): string => cursors[String(grip)] ?? 'default'

const LARGEST_SIDE = 800
/** How much smaller a photo is shown. */
export const ratioOf = ({ width, height }: Size): number => Math.min(1, LARGEST_SIDE / width, LARGEST_SIDE / height)
