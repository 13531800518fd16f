/** Whether a tab offers to go back and forward. */
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import type { BrowserManager } from './BrowserManager'
import { isInternalPageUrl } from './routes'

export interface TabNavigationHistory {
  /** The last outside page that the tab has shown. */
  lastExternalUrl?: string
  /** The host itself moved the tab since it last showed an outside page. */
  isProgrammaticNavigation?: boolean
}

/** What decides whether a tab offers back and forward, and each tab's last route request. */
export class NavigationManager {
  readonly tabNavigationHistory = new Map<number, TabNavigationHistory>()
  readonly navigationDebounce = new Map<number, { route: string; timestamp: number }>()

  getTabNavigationHistory(tabId: number): TabNavigationHistory {
    const known = this.tabNavigationHistory.get(tabId)
    if (known) return known
    const history: TabNavigationHistory = {}
    this.tabNavigationHistory.set(tabId, history)
    return history
  }

  forget(tabId: number): void {
    this.tabNavigationHistory.delete(tabId)
    this.navigationDebounce.delete(tabId)
  }

  clear(): void {
    this.tabNavigationHistory.clear()
    this.navigationDebounce.clear()
  }
}

interface HistoryFlags {
  canGoBack: boolean
  canGoForward: boolean
}

/**
 * Outside sites follow the page's own history. Own pages only lead back to outside sites, in a tab that wasn't opened
 * from another one; after the host itself moved a tab, nothing does until the tab shows an outside site again.
 */
export function calculateSmartNavigationState(
  address: string,
  history: TabNavigationHistory,
  hasParent: boolean,
  page: HistoryFlags,
): HistoryFlags {
  const isAllowed =
    !history.isProgrammaticNavigation &&
    (!isInternalPageUrl(address) || (history.lastExternalUrl !== undefined && !hasParent && page.canGoBack))
  return { canGoBack: page.canGoBack && isAllowed, canGoForward: page.canGoForward && isAllowed }
}

/** Pushes the state to the title bar. */
export function notifyNavigationStateChanged(manager: BrowserManager, tabId: number): void {
  const tab = manager.getTabById(tabId)
  if (!tab || tab.view.webContents.isDestroyed()) return
  const pageHistory = tab.view.webContents.navigationHistory
  const raw = { canGoBack: pageHistory.canGoBack(), canGoForward: pageHistory.canGoForward() }
  const history = manager.navigationManager.getTabNavigationHistory(tabId)
  if (!isInternalPageUrl(tab.url)) history.lastExternalUrl = tab.url
  const hasParent = manager.tabStateManager.parentTabMap.has(tabId)
  const state = { id: tabId, ...calculateSmartNavigationState(tab.url, history, hasParent, raw) }
  safeSendToWebContents(manager.mainWindow.webContents, 'tab:navigation-state-changed', state)
  logger.info('Navigation state:', state, raw, tab.url)
}

/** To be called after every navigation: an outside page ends what the host's own moves switched off. */
export function updateTabNavigationHistory(manager: BrowserManager, tabId: number, address: string): void {
  if (isInternalPageUrl(address)) return
  manager.navigationManager.tabNavigationHistory.set(tabId, {
    lastExternalUrl: address,
    isProgrammaticNavigation: false,
  })
}

export function markAsProgrammaticNavigation(manager: BrowserManager, tabId: number): void {
  manager.navigationManager.getTabNavigationHistory(tabId).isProgrammaticNavigation = true
}
