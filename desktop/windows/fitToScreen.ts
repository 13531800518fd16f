import { isDeepStrictEqual } from 'node:util'
import type { Display, Rectangle } from 'electron'
import { screen } from '../system/screen'
import { BaseWindow } from './baseWindow'

/** Where a window was put, on which work area, and where it came to lie on today's screen. */
interface Placement {
  wanted: Rectangle
  area: Rectangle
  fitted: Rectangle
}

/**
 * When the screen changes its size, windows stay on it: large ones fill it again, others keep their place in proportion.
 * What had to become smaller grows again with the screen.
 */
export function keepWindowsOnScreen(): void {
  let before = screen.getPrimaryDisplay().workArea
  const placements = new WeakMap<BaseWindow, Placement>()
  screen.on('display-metrics-changed', (_event, { workArea }: Display) => {
    for (const window of BaseWindow.getAllWindows()) {
      const now = window.getNormalBounds()
      const known = placements.get(window)
      // unless somebody has moved it since
      const { wanted, area } = known && isDeepStrictEqual(known.fitted, now) ? known : { wanted: now, area: before }
      window.setNormalBounds(fit(wanted, area, workArea))
      placements.set(window, { wanted, area, fitted: window.getNormalBounds() })
      window.fillScreen()
    }
    before = workArea
  })
}

export function fit(window: Rectangle, before: Rectangle, now: Rectangle): Rectangle {
  const along = (start: number, length: number, oldLength: number, newLength: number): [number, number] => {
    const fitting = Math.min(length, newLength)
    const share = oldLength > length ? Math.min(Math.max(start / (oldLength - length), 0), 1) : 0
    return [Math.round(share * (newLength - fitting)), fitting]
  }
  const [x, width] = along(window.x, window.width, before.width, now.width)
  const [y, height] = along(window.y, window.height, before.height, now.height)
  return { x, y, width, height }
}
