/**
 * Sites may open windows and ask questions only after the user has pressed something in them, and each press is good for
 * one of these. What a script makes up is no press.
 */
import { app, type WebContents } from 'electron'
import { isRendererPage } from '../pages'
import { isBlank } from './askers'

const TOUCHES: readonly string[] = ['touchStart', 'gestureTap']

/** In milliseconds, as browsers have it. */
export const PRESS_LASTS = 5_000

/** In milliseconds: slow hands take so long for a double click. */
const DOUBLE_CLICK = 700

const lastPresses = new WeakMap<WebContents, number>()
/** The last click in each page, which may be a double one, and the addresses to which it has led. */
const clicks = new WeakMap<WebContents, { began: number; isDouble: boolean; addresses: Set<string> }>()
/** Those in which the user has pressed nothing yet since they were opened by a press. */
const openedByPress = new WeakSet<WebContents>()

export function followPresses(): void {
  app.on('web-contents-created', (_event, page) => {
    const pressIf = (isPress: boolean): void => {
      if (!isPress) return
      openedByPress.delete(page)
      lastPresses.set(page, performance.now())
    }
    page.on('before-mouse-event', (_mouse, { type }) => {
      pressIf(type === 'mouseDown')
      if (type === 'mouseDown') countClick(page)
    })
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
  !openedByPress.has(page) && takePress(page, PRESS_LASTS) && !isAskedTwice(page, address)

function countClick(page: WebContents): void {
  const now = performance.now()
  const last = clicks.get(page)
  if (last && now - last.began <= DOUBLE_CLICK) last.isDouble = true
  else clicks.set(page, { began: now, isDouble: false, addresses: new Set() })
}

/**
 * Whether the second half of a double click asks for what the first one has got. After a single click a page may ask for the
 * same address several times.
 */
export function isAskedTwice(page: WebContents, address: string): boolean {
  const click = clicks.get(page)
  // what a page will write into an empty window is unknown
  if (!click || performance.now() - click.began > PRESS_LASTS || isBlank(address)) return false
  const isKnown = click.addresses.has(address)
  click.addresses.add(address)
  return click.isDouble && isKnown
}

/** Whether the user has pressed something in the page, no longer than so many milliseconds ago, and not used it yet. */
export function takePress(page: WebContents, within = Infinity): boolean {
  const last = lastPresses.get(page)
  lastPresses.delete(page)
  return last !== undefined && performance.now() - last <= within
}
