/** Whether a tab offers to go back and forward. */
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab, TabNavigationHistory } from './BrowserTab'
import { isInternalPageUrl } from './routes'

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
  if (!tab || tab.page.isDestroyed()) return
  const pageHistory = tab.page.navigationHistory
  const raw = { canGoBack: pageHistory.canGoBack(), canGoForward: pageHistory.canGoForward() }
  if (!isInternalPageUrl(tab.url)) tab.history.lastExternalUrl = tab.url
  const hasParent = tab.parentId !== undefined
  const state = { id: tabId, ...calculateSmartNavigationState(tab.url, tab.history, hasParent, raw) }
  safeSendToWebContents(manager.mainWindow.webContents, 'tab:navigation-state-changed', state)
  logger.info('Navigation state:', state, raw, tab.url)
}

/** To be called after every navigation: an outside page ends what the host's own moves switched off. */
export function updateTabNavigationHistory(tab: BrowserTab, address: string): void {
  if (!isInternalPageUrl(address)) tab.history = { lastExternalUrl: address }
}

export function markAsProgrammaticNavigation(tab: BrowserTab): void {
  tab.history.isProgrammaticNavigation = true
}
