/**
 * Sites may open windows and ask questions only after the user has pressed something in them, and each press is good for
 * one of these. What a script makes up is no press.
 */
import { app, type WebContents } from 'electron'
import { isRendererPage } from '../pages'

const TOUCHES: readonly string[] = ['touchStart', 'gestureTap']

/** In milliseconds, as browsers have it. */
export const PRESS_LASTS = 5_000

const lastPresses = new WeakMap<WebContents, number>()
/** What the last press in each page has led to, and when; a double click counts as one. */
const clicks = new WeakMap<WebContents, { isDouble: boolean; got: Map<string, number> }>()
/** Those in which the user has pressed nothing yet since they were opened by a press. */
const openedByPress = new WeakSet<WebContents>()

export function followPresses(): void {
  app.on('web-contents-created', (_event, page) => {
    const pressIf = (isPress: boolean, isDouble = false): void => {
      if (!isPress) return
      openedByPress.delete(page)
      lastPresses.set(page, performance.now())
      const got = (isDouble && clicks.get(page)?.got) || new Map<string, number>()
      clicks.set(page, { isDouble, got })
    }
    page.on('before-mouse-event', (_mouse, { type, clickCount = 1 }) => pressIf(type === 'mouseDown', clickCount > 1))
    page.on('before-input-event', (_key, { type }) => pressIf(type === 'keyDown'))
    // only this event tells of fingers, and it tells nothing of another site's frame
    page.on('input-event', (_input, { type }) => pressIf(TOUCHES.includes(type)))
    page.on('did-navigate', () => lastPresses.delete(page))
    // the press that has opened a report is not meant for the report's page
    page.on('did-frame-navigate', () => {
      if (isRendererPage(page)) lastPresses.delete(page)
    })
  })
}

/** For a page that a press has opened: it may lead on, to another program or a file. */
export function passPress(page: WebContents): void {
  openedByPress.add(page)
  lastPresses.set(page, performance.now())
}

/** For a new window. A press that was passed on opens no further one, which would get it in its turn, and so on. */
export const takePressForWindow = (page: WebContents, address: string): boolean =>
  !openedByPress.has(page) && takePress(page, PRESS_LASTS) && takeOnce(page, address)

/**
 * For all that a page gets: false when the second half of a double click wants what the first one has got. After a single
 * click a page may get the same several times.
 */
export function takeOnce(page: WebContents, what: string): boolean {
  const click = clicks.get(page)
  if (!click) return true
  const now = performance.now()
  // a slow server answers both halves late, but one soon after the other
  if (click.isDouble && now - (click.got.get(what) ?? -Infinity) <= PRESS_LASTS) return false
  click.got.set(what, now)
  return true
}

/** Whether the user has pressed something in the page, no longer than so many milliseconds ago, and not used it yet. */
export function takePress(page: WebContents, within = Infinity): boolean {
  const last = lastPresses.get(page)
  lastPresses.delete(page)
  return last !== undefined && performance.now() - last <= within
}
