/**
 * The main window and its tabs. `createMainWindow` sets them; everyone else reaches them here, so that no module needs
 * to import the one that made them. Each accessor answers undefined until its object exists, and again once the window
 * is gone.
 */
import type { BrowserWindow, WebContentsView } from 'electron'
import type { BrowserManager } from '../tabs/BrowserManager'

let browserManager: BrowserManager | undefined

export const getBrowserManager = (): BrowserManager | undefined =>
  browserManager?.mainWindow.isDestroyed() ? undefined : browserManager
export const getMainWindow = (): BrowserWindow | undefined => getBrowserManager()?.mainWindow
/** The view in which the desk lives. */
export const getHomeView = (): WebContentsView | undefined => getBrowserManager()?.getHomeTab()?.view

export function setBrowserManager(manager: BrowserManager): void {
  browserManager = manager
}
