import type { Command, Parameters } from '../chromium/protocol'
import { WebContents } from '../contents/webContents'
import { mayBeShortcut } from '../inside/shortcuts'
import { pressGlobalKey } from '../system/globalShortcut'
import { screen } from '../system/screen'
import { BaseWindow } from '../windows/baseWindow'
import { windowOf } from '../windows/windowOf'
import { continueDrag } from './drags'
import type { PersonMessage, WindowAction } from './messages'
import { openSelectField } from './selectFields'

type Message<Type extends PersonMessage['type']> = Extract<PersonMessage, { type: Type }>

/** Longer than a page needs, unless it stands still before a box that the person must answer first. */
const LONGEST_WAIT = 300
/** For a page that is slow, too. */
const PATIENCE = 3000

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds))

let lastEvent: Promise<void> = Promise.resolve()

/** Resolves when the page has handled the event: the next one may belong to whatever this one has opened. */
async function bring<C extends Command>(contents: WebContents, command: C, event: Parameters<C>): Promise<void> {
  lastEvent = contents.page.send(command, event).then(
    () => {},
    () => {}, // the event closed its page
  )
  await awaitLastEvent(LONGEST_WAIT)
}

export const awaitLastEvent = (longest = PATIENCE): Promise<void> => Promise.race([lastEvent, wait(longest)])

export async function moveMouse({ page, event }: Message<'mouse'>): Promise<void> {
  const contents = WebContents.fromId(page)
  if (!contents) return
  const zoom = contents.getZoomFactor()
  const inPage = { ...event, x: event.x / zoom, y: event.y / zoom }
  if (event.type === 'mousePressed') {
    focusPage(contents)
    contents.state.clickCount = event.clickCount ?? 1
    // a page that stands still before a box answers nothing, and the person's answer to the box comes after this
    const isTaken = event.button === 'left' && openSelectField(contents, inPage.x, inPage.y).catch(() => false)
    if (await Promise.race([isTaken, wait(PATIENCE)])) return
  }
  if (!(await continueDrag(contents, inPage))) await bring(contents, 'Input.dispatchMouseEvent', inPage)
}

/** Brings the window forward and the page into focus, as a click does. */
function focusPage(contents: WebContents): void {
  const window = windowOf(contents)
  window?.focus()
  if (window?.isFocused()) contents.focus()
}

async function bringToFocused<C extends Command>(command: C, event: Parameters<C>): Promise<void> {
  const contents = WebContents.getFocusedWebContents()
  if (contents) await bring(contents, command, event)
}

/** Plain typing waits for nothing: the page asks the host about shortcuts only. */
export async function pressKey({ event }: Message<'key'>): Promise<void> {
  const { type, code = '', modifiers = 0 } = event
  // global keys come first, whatever has the focus
  if (type !== 'keyUp' && pressGlobalKey({ code, modifiers })) return
  const handled = bringToFocused('Input.dispatchKeyEvent', event)
  if (mayBeShortcut({ key: event.key ?? '', modifiers: event.modifiers ?? 0 })) await handled
}

export const enterText = ({ text }: Message<'text'>): Promise<void> => bringToFocused('Input.insertText', { text })

/** Text that an input method is still working on: the page shows it underlined. */
export const compose = ({ text }: Message<'compose'>): Promise<void> =>
  bringToFocused('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })

export function moveCursor({ x, y }: Message<'cursor'>): void {
  screen.cursor = { x, y }
}

const WINDOW_ACTIONS: Record<WindowAction, (window: BaseWindow) => void> = {
  focus: (window) => {
    if (window.isMinimized()) window.restore()
    window.show()
  },
  minimize: (window) => window.minimize(),
  'toggle-maximized': (window) => (window.isMaximized() ? window.unmaximize() : window.maximize()),
  close: (window) => window.close(),
}

export function actOnWindow({ id, action }: Message<'window'>): void {
  const window = BaseWindow.fromId(id)
  if (window) WINDOW_ACTIONS[action](window)
}
