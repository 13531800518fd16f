import type { BrowserWindow } from 'electron'

/** The shell may never say that there is something to see: then the window shows so long after its page has loaded. */
const PATIENCE = 3000

export function whenReadyToShow(window: BrowserWindow, show: () => void): void {
  let timer: NodeJS.Timeout | undefined
  const page = window.webContents
  const wait = (): void => {
    timer ??= setTimeout(ready, PATIENCE)
  }
  const ready = (): void => {
    clearTimeout(timer)
    window.off('ready-to-show', ready)
    page.off('did-stop-loading', wait)
    if (!window.isDestroyed()) show()
  }
  window.once('ready-to-show', ready)
  page.on('did-stop-loading', wait)
}
