import type { BrowserWindow } from 'electron'

/**
 * Takes a window out of the way; then it no longer fills the screen.
 * @param staysListed in the taskbar, since a page in it is still heard or watches
 */
export function hideWindow(window: BrowserWindow, system: NodeJS.Platform, staysListed = false): void {
  const hide = (): void => (staysListed ? window.minimize() : window.hide())
  if (!window.isFullScreen()) return hide()
  // macOS takes its time, and leaves a black screen behind a window that is hidden meanwhile
  if (system === 'darwin') window.once('leave-full-screen', hide)
  window.setFullScreen(false)
  // Windows sends that event first, and then shows the window in its former size
  if (system !== 'darwin') hide()
}
