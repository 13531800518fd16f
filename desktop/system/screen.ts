/*
 * Describes the displays and finds the one that belongs to a point or an area. The primary display
 * is built anew from the current size at each call, so a description fetched earlier doesn't
 * follow a later `setSize`; connected displays are described once and kept in a list. Searches go
 * through primary and connected displays alike, and changes are announced by events.
 */
import type { Display, Point, Rectangle, Size } from 'electron'
import { shellEvent, ShellObject } from '../shellObject'

const TASK_BAR_HEIGHT = 40

type KnownDisplay = Partial<Display> & Pick<Display, 'id' | 'bounds' | 'workArea' | 'workAreaSize' | 'scaleFactor'>

const describe = (id: number, bounds: Rectangle, workArea: Rectangle, scaleFactor: number): KnownDisplay => ({
  id,
  label: `Stand-in ${id}`,
  bounds,
  size: { width: bounds.width, height: bounds.height },
  workArea,
  workAreaSize: { width: workArea.width, height: workArea.height },
  scaleFactor,
  rotation: 0,
  internal: id === 1,
  detected: true,
  touchSupport: 'unavailable',
})

/** How far a point lies beside an area, along one side of it. */
const gap = (value: number, start: number, length: number): number =>
  Math.max(start - value, value - (start + length - 1), 0)
/**
 * A point inside has distance 0. The far edge is outside: with x from 0 and a width of 1920, 1919
 * has gap 0 and 1920 has gap 1.
 */
const distance = ({ x, y }: Point, { bounds }: KnownDisplay): number =>
  Math.hypot(gap(x, bounds.x, bounds.width), gap(y, bounds.y, bounds.height))

const overlap = (area: Rectangle, { bounds }: KnownDisplay): number => {
  // Negative when the two lie apart. Each side is raised to 0 before multiplying, because two
  // negative sides would otherwise give a positive area.
  const width = Math.min(area.x + area.width, bounds.x + bounds.width) - Math.max(area.x, bounds.x)
  const height = Math.min(area.y + area.height, bounds.y + bounds.height) - Math.max(area.y, bounds.y)
  return Math.max(width, 0) * Math.max(height, 0)
}

/**
 * The display that a person sees through the viewer, who brings its size, and those that a test puts beside it.
 */
class Screen extends ShellObject {
  private size = { width: 1920, height: 1080 }
  private readonly others: KnownDisplay[] = []
  cursor: Point = { x: 960, y: 540 }

  setSize({ width, height }: Size): void {
    // The same size again sends no event.
    if (width === this.size.width && height === this.size.height) return
    // Set before the event, since the description sent along is built from this field.
    this.size = { width, height }
    this.emit('display-metrics-changed', shellEvent(), this.getPrimaryDisplay(), ['bounds', 'workArea'])
  }

  /** It has no task bar. */
  connect(bounds: Rectangle, scaleFactor: number): void {
    // The primary display has number 1, so the first connected one gets 2. The list only grows,
    // which keeps the numbers distinct.
    const display = describe(this.others.length + 2, bounds, bounds, scaleFactor)
    this.others.push(display)
    this.emit('display-added', shellEvent(), display)
  }

  getPrimaryDisplay(): KnownDisplay {
    const bounds = { x: 0, y: 0, ...this.size }
    // The bar is taken off the bottom: 1920 × 1080 leaves a work area of 1920 × 1040 from the same
    // corner.
    return describe(1, bounds, { ...bounds, height: bounds.height - TASK_BAR_HEIGHT }, 1)
  }

  getAllDisplays = (): KnownDisplay[] => [this.getPrimaryDisplay(), ...this.others]
  getDisplayMatching = (area: Rectangle): KnownDisplay => {
    // Only a larger overlap replaces the choice, so on a tie the earlier display stays, with the
    // primary one first.
    const best = this.getAllDisplays().reduce((one, other) => (overlap(area, other) > overlap(area, one) ? other : one))
    // An area that touches no display goes to the one nearest to its upper left corner.
    return overlap(area, best) > 0 ? best : this.getDisplayNearestPoint(area)
  }
  getDisplayNearestPoint = (point: Point): KnownDisplay =>
    this.getAllDisplays().reduce((one, other) => (distance(point, other) < distance(point, one) ? other : one))
  getCursorScreenPoint = (): Point => this.cursor
}

export const screen = new Screen()
/**
 * A function and not a value, because the area changes with `setSize`.
 */
export const workArea = (): Rectangle => screen.getPrimaryDisplay().workArea
