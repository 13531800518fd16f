/** Opens conversations and surfaces of the desk in the active tab, whatever it shows. */
import type {
  NavigationResult,
  OpenNormalChatPayload,
  OpenPersonalityChatPayload,
} from '../../shared/channels/navigation'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { ownRouteOf } from '../pages'
import { setAgentChatOrigin, takeAgentChatOrigin } from './agentChatOrigin'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'
import { addForDesk, loadDesk, openOnDesk, showsDesk } from './deskRequests'
import { errorText } from './errorText'
import { DESK_TITLE, getDefaultFaviconByHash, getHashTitle } from './routes'

/** Works on the active tab and tells of a failure in the answer. */
async function inActiveTab(
  manager: BrowserManager,
  work: (tab: BrowserTab) => Promise<void>,
): Promise<NavigationResult> {
  const tab = manager.getActiveTab()
  if (!tab) return { success: false, error: 'No active tab found' }
  try {
    await work(tab)
    return { success: true }
  } catch (error) {
    logger.warn('Failed to open on the desk:', error)
    return { success: false, error: errorText(error) }
  }
}

/**
 * From the application's other pages it goes to the tab of the desk: a desk for each conversation would cost hundreds of
 * megabytes. Beside a site the desk comes into the site's tab.
 */
const onTheDesk = (
  manager: BrowserManager,
  originRoute: string | undefined,
  work: (tab: BrowserTab) => Promise<void>,
): Promise<NavigationResult> =>
  inActiveTab(manager, (active) => {
    const home = manager.getHomeTab()
    const route = ownRouteOf(active.url)
    const tab = route && !showsDesk(active) && home && showsDesk(home) ? home : active
    setAgentChatOrigin(tab, originRoute ?? route ?? undefined)
    manager.activateTab(tab.id)
    return work(tab)
  })

export const openNormalChat = (manager: BrowserManager, payload: OpenNormalChatPayload): Promise<NavigationResult> =>
  onTheDesk(manager, payload.__originRoute, (tab) =>
    openOnDesk(tab, (desk) => {
      manager.batchUpdateTabInfo(tab.id, { title: payload.botTitle || payload.title })
      safeSendToWebContents(desk, 'desk:open-conversation', payload)
    }),
  )

export const openPersonalityChat = (
  manager: BrowserManager,
  { chatId, personalityId, __originRoute }: OpenPersonalityChatPayload,
): Promise<NavigationResult> =>
  onTheDesk(manager, __originRoute, (tab) =>
    openOnDesk(tab, (desk) => {
      if (personalityId) safeSendToWebContents(desk, 'desk:open-character-chat', { personalityId, chatId })
      else if (chatId) safeSendToWebContents(desk, 'desk:chat-id', `chatId=${chatId}`)
    }),
  )

export const openPersonalSpace = (manager: BrowserManager): Promise<NavigationResult> =>
  inActiveTab(manager, (tab) =>
    openOnDesk(tab, (desk) => {
      manager.batchUpdateTabInfo(tab.id, { title: getHashTitle('bookmarks') })
      safeSendToWebContents(desk, 'desk:open-personal-space')
    }),
  )

export async function openBotCenter(manager: BrowserManager): Promise<NavigationResult> {
  manager.activateTab(await manager.createTab(null, 'botcenter'))
  manager.updateTabsOptimized()
  return { success: true }
}

/** "no-reload" lets an open desk start a new conversation; every other mode loads the desk again. */
export const openHome = (manager: BrowserManager, mode: string): Promise<NavigationResult> =>
  inActiveTab(manager, async (tab) => {
    tab.desk.pending = undefined
    // while the desk is on its way, another page still stands there
    if (!showsDesk(tab) || tab.move) return loadDesk(tab)
    manager.batchUpdateTabInfo(tab.id, { title: DESK_TITLE, favicon: getDefaultFaviconByHash('desk') })
    if (mode === 'no-reload') {
      return openOnDesk(tab, (desk) => void safeSendToWebContents(desk, 'desk:open-home'))
    }
    tab.page.reload()
  })

/** Back to where the shown conversation was opened. That page waits in its tab, unless it was closed. */
export async function agentChatGoBack(manager: BrowserManager): Promise<void> {
  const tab = manager.getActiveTab()
  const route = tab ? takeAgentChatOrigin(tab) : 'desk'
  if (route === 'desk') await openHome(manager, 'no-reload')
  else await manager.openActiveTab(null, route)
}

/** Hands files to the composer of the desk. */
export const ensureDeskAndSendUploadInActiveTab = (
  manager: BrowserManager,
  files: unknown,
): Promise<NavigationResult> =>
  inActiveTab(manager, (tab) => addForDesk(tab, (desk) => void safeSendToWebContents(desk, 'desk:upload-files', files)))
