/**
 * The objects that live in the main window. `createMainWindow` sets them; everyone else reaches them here, so that no
 * module needs to import the one that made them. Each accessor answers undefined until its object exists.
 */
import type { BrowserWindow, WebContentsView } from 'electron'
import type { BrowserManager } from '../tabs/BrowserManager'
import type { AiChatManager } from '../sidePanel/AiChatManager'

let mainWindow: BrowserWindow | undefined
let browserManager: BrowserManager | undefined
let aiChatManager: AiChatManager | undefined
let homeView: WebContentsView | undefined
let initialTabId: number | undefined

/** Answers undefined again once the window is destroyed. */
export const getMainWindow = (): BrowserWindow | undefined => (mainWindow?.isDestroyed() ? undefined : mainWindow)
export const getBrowserManager = (): BrowserManager | undefined => browserManager
export const getAiChatManager = (): AiChatManager | undefined => aiChatManager
/** The view of the first tab. */
export const getHomeView = (): WebContentsView | undefined => homeView
export const getInitialTabId = (): number | undefined => initialTabId

export function setMainWindow(window: BrowserWindow): void {
  mainWindow = window
}
export function setBrowserManager(manager: BrowserManager): void {
  browserManager = manager
}
export function setAiChatManager(manager: AiChatManager): void {
  aiChatManager = manager
}
export function setHomeView(view: WebContentsView | undefined): void {
  homeView = view
}
export function setInitialTabId(tabId: number | undefined): void {
  initialTabId = tabId
}
