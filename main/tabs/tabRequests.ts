/** Requests with which pages open, show, close and read tabs. */
import type { CreateTabResult } from '../../shared/channels/tabs'
import type { Pushes } from '../../shared/channels'
import { answer, listen, ownPage, programPage, safeSendToWebContents } from '../messages'
import { isMainFrame } from '../pages'
import { openLinkByPolicy } from '../preferences/openLinkByPolicy'
import type { BrowserManager } from './BrowserManager'
import { openWanted } from './newWindows'
import { closePage, refreshSeen } from './pageControls'
import { bringToFront } from '../windows/createWindow'
import { takeOnce } from '../network/presses'
import { logSecurityEvent, validateBrowserTabUrl, validateExternalLink } from '../network/UrlSecurity'

/**
 * Registers the answers and listeners for tab requests and returns what ends them. Each
 * registration names its sender rule: `ownPage`, `programPage` or, for a tab's own id,
 * `isMainFrame`.
 */
export function setupTabHandlers(manager: BrowserManager): Array<() => void> {
  // An address takes precedence; the route counts only when the address is null or empty.
  const openActiveTab = async (address: string | null, route?: string): Promise<CreateTabResult> => {
    // the launcher asks for it, too
    if (!manager.mainWindow.isFocused()) bringToFront(manager.mainWindow)
    const id = await (address ? openWanted(manager, address) : manager.openActiveTab(null, route))
    // Read after the wait, so that the list shows the tabs as they are once the new one has been
    // opened.
    return { id, tabs: manager.getTabs() }
  }
  const closeTab = (tabId: number) => {
    manager.closeTab(tabId)
    return { success: true, tabs: manager.getTabs() }
  }

  return [
    answer('tab:create', ownPage, (_request, address) => {
      // Only the sanitized form of the address is opened. A refusal is logged with the address as
      // it was received, and the throw makes the request fail.
      const result = validateBrowserTabUrl(address)
      if (result.isValid) return openActiveTab(result.sanitizedUrl)
      logSecurityEvent({ details: result.error, source: 'create-tab', url: address ?? 'empty' })
      throw new Error(`安全验证失败: ${result.error}`)
    }),
    answer('tab:create-route', ownPage, async (_request, route, message) => {
      // The message can only be sent once the tab has an id, so this waits for the tab first.
      const result = await openActiveTab(null, route ?? undefined)
      if (message) sendFollowUp(manager, result.id, message)
      return result
    }),
    answer('tab:activate', ownPage, (_request, tabId) => {
      manager.activateTab(tabId)
      return { success: true }
    }),
    answer('tab:close', programPage, (_request, tabId) => closeTab(tabId)),
    answer('tab:close-active', programPage, () => closeTab(manager.getActiveTabId())),
    answer('tab:close-page', programPage, () => ({ success: closePage(manager) })),
    answer('tab:list', ownPage, () => manager.getShownTabs()),
    answer('tab:current', ownPage, () => {
      // An empty address or title is answered as null, just like a missing tab.
      const tab = manager.getActiveTab()
      return { url: tab?.url || null, title: tab?.title || null }
    }),
    answer('tab:own-id', isMainFrame, ({ sender }) => manager.getTabByWebContentsId(sender.id)?.id ?? null),
    answer('tab:refresh', programPage, (_request, tabId) => refreshSeen(manager, tabId)),
    answer('tab:content', programPage, async (_request, tabId) => {
      const page = manager.getTabById(tabId)?.page
      // An unknown tab is answered with a plain failure, whereas a script that fails in the page
      // rejects the whole request.
      if (!page) return { success: false }
      // This is the document as it stands now, with the changes made by its scripts, not the
      // source that was loaded.
      const content = (await page.executeJavaScript('document.documentElement.outerHTML')) as string
      return { success: true, content }
    }),
    answer(
      'tab:open-conversation-link',
      programPage,
      ({ sender }, link: unknown) => {
        // When `takeOnce` declines, the request ends quietly with no value; only a link that the
        // policy turns down is answered with an error.
        if (!takeOnce(sender, String(link))) return
        // Nothing waits for the tab, so the answer says that the link was accepted, not that its
        // page has loaded.
        const openTab = (address: string): void => void openWanted(manager, address)
        if (!openLinkByPolicy(String(link), openTab)) throw new Error('conversation_link_denied')
      },
      'conversation_link_denied',
    ),
    answer('tab:open-external', ownPage, (_request, address) => {
      // No address is opened here. A valid one is answered as unsupported, an invalid one is
      // logged and answered with the reason.
      const { isValid, error = '未知错误' } = validateExternalLink(address, 'external-link-request')
      if (isValid) return { success: false, error: '暂不支持打开外部链接' }
      logSecurityEvent({ details: error, source: 'open-external-link', url: address })
      return { success: false, error: `安全验证失败: ${error}` }
    }),
    listen('tab:bring-forward', programPage, ({ sender }) => {
      const tab = manager.getTabByWebContentsId(sender.id)
      if (!tab) return
      manager.activateTab(tab.id)
      bringToFront(manager.mainWindow)
    }),
    listen('upload:finished', programPage, () => {
      safeSendToWebContents(manager.mainWindow.webContents, 'upload:finished')
    }),
  ]
}

/**
 * Sends a message such as "name?id=7" to the page of a tab: at once, for a page that listens already, and when the page
 * announces that it is ready, for one that still loads.
 */
function sendFollowUp(manager: BrowserManager, tabId: number, message: string): void {
  // For "name?id=7" the name is "name" and the query "id=7". Text after a second "?" is lost.
  const [name = '', query = ''] = message.split('?')
  const page = manager.getTabById(tabId)?.page
  if (!page || !name.trim()) return
  // All values are strings, so the id above arrives as "7". Of a repeated key the last value
  // stays.
  const values = Object.fromEntries(new URLSearchParams(query))
  // an own page names one of its own messages, whose values only it knows
  const send = (): void => void safeSendToWebContents(page, name.trim() as keyof Pushes, ...([values] as never))
  // The page may get the message twice, now and when it is ready, so what handles it there must
  // bear a repetition.
  send()
  // The rule lets through only this page's announcement, as several pages may send the same one.
  // The listener ends at the first, so that a later reload doesn't repeat the message.
  const stop = listen(
    'settings:ready',
    (notice) => notice.sender === page,
    () => {
      stop()
      send()
    },
  )
  // A page that closes before it is ready would otherwise leave its listener behind.
  page.once('destroyed', stop)
}
