import { app, BrowserWindow, dialog, type MessageBoxSyncOptions, type WebContents } from 'electron'
import { whenDocumentEnds } from '../whenDocumentEnds'

export const LEAVE = 1
export const LEAVING_QUESTION: MessageBoxSyncOptions = {
  type: 'question',
  title: '离开页面',
  message: '要离开这个页面吗？',
  detail: '您输入的内容可能还没有保存。',
  buttons: ['留下', '离开'],
  defaultId: 0,
  cancelId: 0,
}

/** Those that the user has agreed to leave. */
const released = new WeakSet<WebContents>()

/** The user has agreed already, and isn't asked again. */
export function releasePage(page: WebContents): void {
  if (released.has(page)) return
  released.add(page)
  const stop = whenDocumentEnds(page, () => {
    stop()
    released.delete(page)
  })
}

/** A page with unsaved input may refuse to be left. Without an answer the shell keeps it, and nothing tells why. */
export function askBeforeLeaving(): void {
  app.on('web-contents-created', (_event, page) => {
    page.on('will-prevent-unload', (event) => {
      if (released.has(page)) return event.preventDefault()
      const window = BrowserWindow.fromWebContents(page) ?? BrowserWindow.getFocusedWindow()
      const answer = window
        ? dialog.showMessageBoxSync(window, LEAVING_QUESTION)
        : dialog.showMessageBoxSync(LEAVING_QUESTION)
      if (answer === LEAVE) event.preventDefault()
    })
  })
}
