/** What pages tell the tab manager, and to whom it is passed on. */
import { logger } from '../log/logger'
import { listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { isMainFrame } from '../pages'
import { agentChatGoBack } from './agentChatOrigin'
import type { BrowserManager } from './BrowserManager'
import { handleDeskReady } from './deskRequests'

/**
 * Starts one listener for each kind of notice and returns what `listen` hands back, so that the
 * caller can end them all. The second argument of `listen` says which senders are accepted; the
 * callbacks don't check that again.
 */
export function setupPageReadyHandlers(manager: BrowserManager): Array<() => void> {
  // Looked up anew for each notice. Without a settings window or a page in it the result is
  // undefined, and the notice for it is dropped.
  const settingsPanel = () => manager.companions.settingsWindowManager?.getPage()
  const tellConversationOpened = (): void => {
    const panel = settingsPanel()
    if (panel) safeSendToWebContents(panel, 'settings-panel:conversation-opened')
  }
  const tellUserInfoChanged = (): void => {
    const panel = settingsPanel()
    safeSendToWebContents(manager.mainWindow.webContents, 'session:user-info-changed')
    if (panel) safeSendToWebContents(panel, 'session:user-info-changed')
  }

  return [
    listen('desk:ready', programPage, ({ sender }) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      if (tab) handleDeskReady(manager, tab)
    }),
    listen('agent-chat:go-back', programPage, () => agentChatGoBack(manager)),
    listen('tab:set-title', programPage, (_notice, title) => {
      // The sender isn't consulted: the title goes to whichever tab is active when the notice
      // arrives.
      manager.batchUpdateTabInfo(manager.getActiveTabId(), { title })
      tellConversationOpened()
    }),
    listen('editor-conversation:resumed', programPage, tellConversationOpened),
    listen('session:reload-pages', ownPage, () => {
      for (const { id } of manager.getTabs()) manager.refreshTab(id)
      tellUserInfoChanged()
    }),
    listen('session:avatar-changed', ownPage, () => {
      // `tellUserInfoChanged` reaches only the title bar and the settings panel, so the desk is
      // told separately, if there is one.
      const desk = manager.getExistingDeskView()
      if (desk) safeSendToWebContents(desk.webContents, 'session:user-info-changed')
      tellUserInfoChanged()
    }),
    listen('tab:text-selected', isMainFrame, ({ sender }, message: unknown) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      // The message comes from a page and may have any shape: for null, or for a `text` that isn't
      // a string, the check below ends the handler before anything opens.
      const text = (message as { text?: unknown } | null)?.text
      if (!tab || typeof text !== 'string') return
      logger.info(`Text selected in tab ${tab.id}: ${text.slice(0, 100)}...`, sender.getURL())
      // Comes before the lookup of the panel, which may only exist once the chat is open. Without
      // a panel view the quote is dropped.
      manager.openAiChat()
      const panel = manager.layoutManager?.getPanelView()
      if (panel) safeSendToWebContents(panel.webContents, 'side-panel:quote', text)
    }),
  ]
}
