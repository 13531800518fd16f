import { type BrowserWindow, screen } from 'electron'

/** In milliseconds. So long the pointer may be elsewhere. */
const PATIENCE = 8_000
const INTERVAL = 500

/** Tells once when the pointer has been off the window for a while. The returned function ends that. */
export function whenPointerLeaves(window: BrowserWindow, tell: () => void): () => void {
  let away = 0
  const watch = setInterval(() => {
    away = isPointerOn(window) ? 0 : away + INTERVAL
    if (away < PATIENCE) return
    clearInterval(watch)
    tell()
  }, INTERVAL)
  return () => clearInterval(watch)
}

function isPointerOn(window: BrowserWindow): boolean {
  const { x, y, width, height } = window.getBounds()
  const pointer = screen.getCursorScreenPoint()
  return pointer.x >= x && pointer.x < x + width && pointer.y >= y && pointer.y < y + height
}
