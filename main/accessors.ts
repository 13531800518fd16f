/**
 * The objects that live in the main window. `createMainWindow` sets them; everyone else reaches them here, so that no
 * module needs to import the one that made them. Each accessor answers undefined until its object exists.
 */
import type { BrowserWindow, Rectangle, WebContentsView } from 'electron'
import type { TabRecord, TabResult } from '../shared/channels/tabs'

export interface BrowserTab {
  /** Creation time in milliseconds. */
  id: number
  view: WebContentsView
  url: string
  title: string
  favicon: string
}

/** The tabs of the main window, as the rest of the host uses them. */
export interface BrowserManager {
  /** Answers the id of the new tab, or of an open one that is used again. The tab isn't activated. */
  createTab(address: string | null, route?: string): Promise<number>
  activateTab(tabId: number): void
  closeTab(tabId: number): void
  refreshTab(tabId: number): TabResult
  getTabs(): TabRecord[]
  getTabById(tabId: number): BrowserTab | undefined
  getTabByWebContentsId(pageId: number): BrowserTab | undefined
  getTabView(tabId: number): WebContentsView | undefined
  /** The first tab that shows an own page whose address holds the text. */
  getTabViewByHash(text: string): WebContentsView | undefined
  getExistingDeskView(): WebContentsView | undefined
  /** -1 when no tab is active. */
  getActiveTabId(): number
  setBounds(bounds: Rectangle): void
  cleanupEventListeners(): void
}

/** The panel beside outside sites in which the assistant answers about them. */
export interface AiChatManager {
  show(): void
  hide(): void
  getVisibility(): boolean
  getView(): WebContentsView
  setBounds(bounds: Rectangle): void
  cleanup(): void
}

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
