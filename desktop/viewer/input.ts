import { WebContents } from '../contents/webContents'
import { screen } from '../system/screen'
import { findView } from '../windows/webContentsView'
import { BaseWindow } from '../windows/baseWindow'
import type { PersonMessage, WindowAction } from './messages'

type Message<Type extends PersonMessage['type']> = Extract<PersonMessage, { type: Type }>

export function moveMouse({ page, event }: Message<'mouse'>): void {
  const contents = WebContents.fromId(page)
  if (!contents) return
  if (event.type === 'mousePressed') focusPage(contents)
  const zoom = contents.getZoomFactor()
  contents.page.tell('Input.dispatchMouseEvent', { ...event, x: event.x / zoom, y: event.y / zoom })
}

/** Brings the window forward and the page into focus, as a click does. */
function focusPage(contents: WebContents): void {
  const root = findView(contents)?.root
  const window = BaseWindow.getAllWindows().find(({ pages }) => root !== undefined && pages.includes(root))
  window?.focus()
  if (window?.isFocused()) contents.focus()
}

const focusedPage = (): WebContents | null => WebContents.getFocusedWebContents()

export const pressKey = ({ event }: Message<'key'>): void => focusedPage()?.page.tell('Input.dispatchKeyEvent', event)

export const enterText = ({ text }: Message<'text'>): void => focusedPage()?.page.tell('Input.insertText', { text })

/** Text that an input method is still working on: the page shows it underlined. */
export const compose = ({ text }: Message<'compose'>): void =>
  focusedPage()?.page.tell('Input.imeSetComposition', {
    text,
    selectionStart: text.length,
    selectionEnd: text.length,
  })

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
