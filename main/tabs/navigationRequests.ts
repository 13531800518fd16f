/** Requests with which pages move tabs and open things on the desk. */
import { answer, listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { ownPages, ownRouteOf } from '../pages'
import type { BrowserManager } from './BrowserManager'
import { handleDeskReady } from './deskRequests'
import { handleRouteNavigation, navigate, navigateLocal } from './navigation'
import { notifyNavigationStateChanged } from './navigationState'
import {
  agentChatGoBack,
  askAboutFiles,
  openBotCenter,
  openHome,
  openNormalChat,
  openPersonalityChat,
  openPersonalSpace,
} from './openRequests'
import { historyOf, stepInHistory } from './pageControls'
import { getHashTitle } from './routes'

/**
 * Pairs each channel with ownPage or programPage and a handler, and returns what the registrations
 * give back. Some handlers work on the tab whose id they receive, others look up the tab of the
 * page that sent the request.
 */
export function setupNavigationHandlers(manager: BrowserManager): Array<() => void> {
  // Shared by two channels below. Without an open settings panel the loop has nothing to do.
  const tellConversationOpened = (): void => {
    for (const panel of ownPages('settings-panel')) safeSendToWebContents(panel, 'settings-panel:conversation-opened')
  }

  return [
    answer('tab:back', programPage, (_request, tabId) => stepInHistory(manager, tabId, 'Back')),
    answer('tab:forward', programPage, (_request, tabId) => stepInHistory(manager, tabId, 'Forward')),
    answer('tab:navigation-state', programPage, (_request, tabId) => {
      // There is no history for an unknown tab or for one covered by the offline page, and both
      // answers are then false. Otherwise these are the page's own flags, without the rules that
      // calculateSmartNavigationState adds to the state pushed to the title bar.
      const history = historyOf(manager, tabId)
      return { canGoBack: history?.canGoBack() ?? false, canGoForward: history?.canGoForward() ?? false }
    }),
    answer('tab:push-navigation-state', ownPage, (_request, tabId) => {
      // The state itself goes to the main window. For a tab that is gone nothing is sent, and the
      // answer is still a success.
      notifyNavigationStateChanged(manager, tabId)
      return { success: true }
    }),
    answer('navigate:address', ownPage, (_request, tabId, address) => navigate(manager, tabId, address)),
    answer('navigate:local', ownPage, (_request, route, request) => navigateLocal(manager, route, request)),
    answer('navigate:route', ownPage, ({ sender }, route) => {
      // The tab comes from the sender and not from an argument, so a page can move only the tab it
      // is in.
      const tab = manager.getTabByWebContentsId(sender.id)
      return tab ? handleRouteNavigation(manager, tab.id, route) : { success: false, error: 'Tab not found' }
    }),
    answer('open:conversation', ownPage, (_request, payload) => openNormalChat(manager, payload)),
    answer('open:character-chat', ownPage, (_request, payload) => openPersonalityChat(manager, payload)),
    answer('open:personal-space', ownPage, () => openPersonalSpace(manager)),
    answer('open:agent-center', ownPage, () => openBotCenter(manager)),
    answer('open:question-about-files', programPage, (_request, files, capability) =>
      askAboutFiles(manager, files, capability),
    ),
    answer('open:home', ownPage, (_request, mode) => openHome(manager, mode)),
    listen('desk:ready', programPage, ({ sender }) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      // A page that belongs to no tab is passed over.
      if (tab) handleDeskReady(tab)
    }),
    listen('agent-chat:go-back', programPage, ({ sender }) =>
      agentChatGoBack(manager, manager.getTabByWebContentsId(sender.id)),
    ),
    listen('tab:set-title', programPage, ({ sender }, title) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      // An empty title gives way to the title of the tab's route, looked up with an empty name
      // when the address has no route.
      if (tab) manager.batchUpdateTabInfo(tab.id, { title: title || getHashTitle(ownRouteOf(tab.url) ?? '') })
      // The settings panels are told even when the sender has no tab.
      tellConversationOpened()
    }),
    listen('editor-conversation:resumed', programPage, tellConversationOpened),
  ]
}
