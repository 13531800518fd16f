import type { Display } from 'electron'
import { screen } from '../system/screen'
import { BaseWindow } from './baseWindow'

/** How a window lies along one side of the screen. */
interface Along {
  start: number
  length: number
  /** Its length where there is room for it. */
  wanted: number
  /** The part of the free room that lies before it. */
  share: number
}

/**
 * When the screen changes its size, windows stay on it: large ones fill it again, others keep their place in proportion.
 * What had to become smaller grows again with the screen, unless somebody has changed its size since.
 */
export function keepWindowsOnScreen(): void {
  let before = screen.getPrimaryDisplay().workArea
  const known = new WeakMap<BaseWindow, { across: Along; down: Along }>()
  screen.on('display-metrics-changed', (_event, { workArea }: Display) => {
    for (const window of BaseWindow.getAllWindows()) {
      const { x, y, width, height } = window.getNormalBounds()
      const last = known.get(window)
      const across = fit(x, width, last?.across, before.width, workArea.width)
      const down = fit(y, height, last?.down, before.height, workArea.height)
      window.setNormalBounds({ x: across.start, y: down.start, width: across.length, height: down.length })
      known.set(window, { across, down })
      window.fillScreen()
    }
    before = workArea
  })
}

function fit(start: number, length: number, last: Along | undefined, before: number, now: number): Along {
  const wanted = length === last?.length ? last.wanted : length
  const room = before - length
  const isUntouched = start === last?.start && length === last.length
  const share = isUntouched || room <= 0 ? (last?.share ?? 0) : Math.min(Math.max(start / room, 0), 1)
  const fitting = Math.min(wanted, now)
  return { start: Math.round(share * (now - fitting)), length: fitting, wanted, share }
}
