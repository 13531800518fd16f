/**
 * Describes the messages that move, drag and snap the floating window, and the shapes that their
 * answers carry. A drag begins with the point of the press, goes on with moves that take no
 * coordinates, and is closed by its own request. Commands answer with a literal that names the
 * outcome, queries with data. The switch notice and the pointer push have no answer.
 */
export interface Point {
  x: number
  y: number
}
export interface Rectangle extends Point {
  width: number
  height: number
}
export interface ScreenBounds {
  minX: number
  minY: number
  maxX: number
  maxY: number
  width: number
  height: number
}
export interface NearTopInfo {
  isNearTop: boolean
  windowY: number
  displayTop: number
  distanceFromTop: number
}
export interface FloatingBallDisplayInfo {
  allDisplays: {
    id: number
    bounds: Rectangle
    workArea: Rectangle
    scaleFactor: number
    size: { width: number; height: number }
    workAreaSize: { width: number; height: number }
    isPrimary: boolean
  }[]
  currentDisplay: { bounds: Rectangle; scaleFactor: number }
  /**
   * May be missing, unlike currentDisplay, so check it before use.
   */
  windowBounds?: Rectangle
}

/** Clicks pass through everything that isn't drawn, so the host looks where the pointer is. */
export type PointerPlace = 'ball' | 'menu' | 'away'

/**
 * Some outcomes are ordinary answers and not rejections: a move can resolve to "drag-error" and a
 * snap to "window-not-found". A caller that only catches errors misses them.
 */
export interface FloatingBallRequests {
  /** The point of the press, in page coordinates. */
  'floating-ball:drag-start': (x: number, y: number) => 'drag-started'
  'floating-ball:drag-move': () => 'drag-moved' | 'drag-not-active' | 'drag-error'
  'floating-ball:drag-end': () => 'drag-ended'
  'floating-ball:reset-mouse': () => 'mouse-state-reset'
  'floating-ball:ignore-mouse': (ignored: boolean) => 'mouse-events-set'
  'floating-ball:focusable': (focusable: boolean) => 'focusable-set'
  'floating-ball:near-top': () => NearTopInfo
  'floating-ball:move': (x: number, y: number) => 'position-updated'
  'floating-ball:screen-bounds': () => ScreenBounds
  'floating-ball:display-info': () => FloatingBallDisplayInfo
  'floating-ball:position': () => Point
  'floating-ball:snap': (
    direction: 'left' | 'right' | 'auto',
  ) => 'snapped-to-edge' | 'already-at-edge' | 'window-not-found'
  'floating-ball:mouse-inside': () => boolean
}
export interface FloatingBallNotices {
  'floating-ball:switch': (on: boolean) => void
}
export interface FloatingBallPushes {
  'floating-ball:pointer': (place: PointerPlace) => void
}
