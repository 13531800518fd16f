import type { BrowserWindow } from 'electron'

/** Hides a window, which then no longer fills the screen. */
export function hideWindow(window: BrowserWindow, system: NodeJS.Platform): void {
  if (!window.isFullScreen()) return window.hide()
  // macOS takes its time, and leaves a black screen behind a window that is hidden meanwhile
  if (system === 'darwin') window.once('leave-full-screen', () => window.hide())
  window.setFullScreen(false)
  // Windows sends that event first, and then shows the window in its former size
  if (system !== 'darwin') window.hide()
}
