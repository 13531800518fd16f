import { type BrowserWindow, type Point, type Rectangle, screen } from 'electron'

interface Size {
  width: number
  height: number
}

/** Centres a window on a screen with a margin around it; on a small screen it is smaller than asked for. */
export function centreIn(workArea: Rectangle, wanted: Size, minimum: Size) {
  const width = Math.min(wanted.width, workArea.width - 32)
  const height = Math.min(wanted.height, workArea.height - 32)
  return {
    x: Math.round(workArea.x + (workArea.width - width) / 2),
    y: Math.round(workArea.y + (workArea.height - height) / 2),
    width,
    height,
    minWidth: Math.min(minimum.width, width),
    minHeight: Math.min(minimum.height, height),
  }
}

/** Bounds on the screen that shows the main window. */
export const placeBeside = (mainWindow: BrowserWindow, wanted: Size, minimum: Size) =>
  centreIn(screen.getDisplayMatching(mainWindow.getBounds()).workArea, wanted, minimum)

/** The place nearest to the wanted one at which the whole window is on the screen. */
export const keepIn = (workArea: Rectangle, { x, y, width, height }: Rectangle): Point => ({
  x: Math.round(Math.max(workArea.x, Math.min(x, workArea.x + workArea.width - width))),
  y: Math.round(Math.max(workArea.y, Math.min(y, workArea.y + workArea.height - height))),
})
