/*
 * Composes a picture of a display from the windows' pages and simple shapes for what a desktop
 * would add: background, frames, title bars, buttons and a task bar. Each visible window becomes a
 * list of shapes in screen coordinates; these are joined from the lowest to the topmost, moved to
 * the display's origin and drawn in one go.
 */
import { setTimeout } from 'node:timers/promises'
import type { Rectangle } from 'electron'
import { nativeTheme } from '../system/nativeTheme'
import { screen, workArea } from '../system/screen'
import type { BaseWindow } from './baseWindow'
import { orderedWindows } from './order'
import { drawShapes, pagesOf, type Shape } from './picture'

/**
 * In milliseconds, for each window. They are drawn side by side, so several stuck windows don't
 * add up their waits.
 */
const PATIENCE = 3000

/** The colours of the viewer, for light and dark systems. */
const COLOURS = {
  light: { background: '#c3cfdf', surface: '#f7f8fa', text: '#1f2329' },
  dark: { background: '#1c2029', surface: '#2b2c30', text: '#e8e8ea' },
}
type Colours = (typeof COLOURS)['light']

/** What a display shows, as a PNG file. */
export async function takeScreenPicture(bounds: Rectangle, scale: number): Promise<Buffer> {
  const colours = COLOURS[nativeTheme.shouldUseDarkColors ? 'dark' : 'light']
  const visible = orderedWindows().filter((window) => window.isVisible())
  const drawn = await Promise.all(
    visible.map(async (window) => ({ above: window.isFullScreen(), shapes: await drawWindow(window, colours) })),
  )
  // Windows that fill the screen cover the task bar; the others lie below it. Within both groups
  // the order of orderedWindows() is kept.
  const shapesOf = (above: boolean): Shape[] =>
    drawn.filter((window) => window.above === above).flatMap(({ shapes }) => shapes)
  const whole = screen.getPrimaryDisplay().bounds
  const area = workArea()
  // The strip below the work area: with a screen 1080 high and an area of 1040, it starts at 1040
  // and is 40 high.
  const taskBar = { ...whole, y: area.height, height: whole.height - area.height, colour: colours.surface }
  const shapes = [{ ...bounds, colour: colours.background }, ...shapesOf(false), taskBar, ...shapesOf(true)]
  // On a display that starts at x 1920, a window at 2000 is drawn at 80.
  const toDisplay = (shape: Shape): Shape => ({ ...shape, x: shape.x - bounds.x, y: shape.y - bounds.y })
  return drawShapes(shapes.map(toDisplay), bounds, scale)
}

async function drawWindow(window: BaseWindow, { surface, text }: Colours): Promise<Shape[]> {
  const { x: left, y: top, width, height } = window.getBounds()
  const { titleBarHeight, titleBarOverlay, options } = window
  // a page that stands still, before a box for instance, must not keep the others from being seen
  const pages = await Promise.race([pagesOf(window), setTimeout(PATIENCE, undefined, { ref: false })])
  if (!pages) console.warn(`The window "${window.getTitle()}" is missing in a picture of the screen`)
  const frame = { x: left, y: top, width, height, colour: window.getBackgroundColor(), shadow: true }
  const titleBar = { x: left, y: top, width, height: titleBarHeight, colour: surface }
  // In a window 800 wide the buttons start at 678, while the title's box runs from 10 to 660 and
  // so is cut off before them.
  const buttonsAt = { x: left + width - 122, y: top, width: 122, height: titleBarOverlay?.height ?? 32 }
  return [
    ...(options.transparent ? [] : [frame]),
    ...(titleBarHeight > 0
      ? [
          titleBar,
          { ...titleBar, x: left + 10, width: width - 150, colour: '', text: window.getTitle(), textColour: text },
        ]
      : []),
    ...(pages ?? []).map((page) => ({ ...page, x: left + page.x, y: top + titleBarHeight + page.y })),
    ...(titleBarHeight > 0 || (titleBarOverlay && !window.isFullScreen())
      ? [{ ...buttonsAt, text: '─         ☐         ✕', textColour: titleBarOverlay?.symbolColor ?? text }]
      : []),
  ]
}
