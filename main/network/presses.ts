/**
 * Sites may open windows and ask questions only after the user has pressed something in them, and each press is good for
 * one of these. What a script makes up is no press.
 */
import { app, type WebContents } from 'electron'

const PRESSES: readonly string[] = ['mouseDown', 'rawKeyDown', 'keyDown', 'touchStart', 'gestureTap']

/** In milliseconds, as browsers have it. */
export const PRESS_LASTS = 5_000

const lastPresses = new WeakMap<WebContents, number>()

export function followPresses(): void {
  app.on('web-contents-created', (_event, page) => {
    page.on('input-event', (_input, { type }) => {
      if (PRESSES.includes(type)) lastPresses.set(page, performance.now())
    })
    page.on('did-navigate', () => lastPresses.delete(page))
  })
}

/** For a page that a press has opened. */
export const passPress = (page: WebContents): void => void lastPresses.set(page, performance.now())

/** Whether the user has pressed something in the page, no longer than so many milliseconds ago, and not used it yet. */
export function takePress(page: WebContents, within = Infinity): boolean {
  const last = lastPresses.get(page)
  lastPresses.delete(page)
  return last !== undefined && performance.now() - last <= within
}
