/** Requests with which pages move tabs and open things on the desk. */
import { logger } from '../log/logger'
import { answer, ownPage, programPage } from '../messages'
import { mainStore } from '../store/mainStore'
import type { BrowserManager } from './BrowserManager'
import { errorText } from './errorText'
import { handleRouteNavigation, navigate, navigateLocal } from './navigation'
import { notifyNavigationStateChanged } from './navigationState'
import { stepInHistory } from './pageControls'

const IDENTITY_KEYS = ['ssoSessionId', 'account_id']

export function setupNavigationHandlers(manager: BrowserManager): Array<() => void> {
  return [
    answer('tab:back', programPage, (_request, tabId) => stepInHistory(manager, tabId, 'Back')),
    answer('tab:forward', programPage, (_request, tabId) => stepInHistory(manager, tabId, 'Forward')),
    answer('tab:navigation-state', programPage, (_request, tabId) => {
      const history = manager.getTabView(tabId)?.webContents.navigationHistory
      return { canGoBack: history?.canGoBack() ?? false, canGoForward: history?.canGoForward() ?? false }
    }),
    answer('tab:push-navigation-state', ownPage, (_request, tabId) => {
      notifyNavigationStateChanged(manager, tabId)
      return { success: true }
    }),
    answer('navigate:address', ownPage, (_request, tabId, address) => navigate(manager, tabId, address)),
    answer('navigate:local', ownPage, (_request, route, request) => navigateLocal(manager, route, request)),
    answer('navigate:route', ownPage, ({ sender }, route) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      return tab ? handleRouteNavigation(manager, tab.id, route) : { success: false, error: 'Tab not found' }
    }),
    answer('open:conversation', ownPage, (_request, payload) => manager.openNormalChat(payload)),
    answer('open:character-chat', ownPage, (_request, payload) => manager.openPersonalityChat(payload)),
    answer('open:personal-space', ownPage, () => manager.openPersonalSpace()),
    answer('open:agent-center', ownPage, () => manager.openBotCenter()),
    answer('open:home', ownPage, (_request, mode) => manager.openHome(mode)),
    answer('session:clear', programPage, () => {
      try {
        for (const key of IDENTITY_KEYS) if (mainStore.delete(key)) logger.info(`Cleared store key: ${key}`)
        return { success: true, clearedKeys: IDENTITY_KEYS }
      } catch (error) {
        logger.error('Failed to clear user authentication data:', error)
        return { success: false, error: errorText(error) }
      }
    }),
  ]
}
