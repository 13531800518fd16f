import type { Display, Rectangle } from 'electron'
import { screen } from '../system/screen'
import { BaseWindow } from './baseWindow'

/** When the screen changes its size, windows stay on it: large ones fill it again, others keep their place in proportion. */
export function keepWindowsOnScreen(): void {
  let before = screen.getPrimaryDisplay().workArea
  screen.on('display-metrics-changed', (_event, { bounds, workArea }: Display) => {
    for (const window of BaseWindow.getAllWindows())
      if (window.isFullScreen()) window.setBounds(bounds)
      else window.setBounds(window.isMaximized() ? workArea : fit(window.getBounds(), before, workArea))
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
