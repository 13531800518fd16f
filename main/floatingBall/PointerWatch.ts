import { type Point, screen } from 'electron'
import type { PointerPlace } from '../../shared/channels/floatingBall'
import { nextPlace } from './ballRules'

/** In milliseconds. */
const INTERVAL = 100

interface Surroundings {
  isInBall: (cursor: Point) => boolean
  isInMenu: (cursor: Point) => boolean
  onChange: (place: PointerPlace) => void
}

/** Clicks pass through the ball's window, so its page doesn't see the pointer: this looks where it is. */
export class PointerWatch {
  private timer: NodeJS.Timeout | undefined
  /** Undefined when the page must be told in any case. */
  private place: PointerPlace | undefined = 'away'

  constructor(private readonly surroundings: Surroundings) {}

  start(): void {
    this.timer ??= setInterval(() => this.look(), INTERVAL)
  }

  stop(): void {
    clearInterval(this.timer)
    this.timer = undefined
    this.place = 'away'
  }

  /** Makes the next look tell in any case: the page has stopped listening for a while. */
  repeat(): void {
    this.place = undefined
  }

  private look(): void {
    const { isInBall, isInMenu, onChange } = this.surroundings
    const cursor = screen.getCursorScreenPoint()
    const place = nextPlace(this.place ?? 'away', isInBall(cursor), isInMenu(cursor))
    if (place === this.place) return
    this.place = place
    onChange(place)
  }
}
