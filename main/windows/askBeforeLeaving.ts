import { app, BrowserWindow, dialog, type MessageBoxSyncOptions } from 'electron'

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

/** A page with unsaved input may refuse to be left. Without an answer the shell keeps it, and nothing tells why. */
export function askBeforeLeaving(): void {
  app.on('web-contents-created', (_event, page) => {
    page.on('will-prevent-unload', (event) => {
      const window = BrowserWindow.fromWebContents(page) ?? BrowserWindow.getFocusedWindow()
      const answer = window
        ? dialog.showMessageBoxSync(window, LEAVING_QUESTION)
        : dialog.showMessageBoxSync(LEAVING_QUESTION)
      if (answer === LEAVE) event.preventDefault()
    })
  })
}
