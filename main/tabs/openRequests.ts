/** Opens conversations and surfaces of the desk, whatever is in front. */
import type {
  NavigationResult,
  OpenNormalChatPayload,
  OpenPersonalityChatPayload,
} from '../../shared/channels/navigation'
import type { UploadFileRecord } from '../../shared/files'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { originOf, takeAgentChatOrigin } from './agentChatOrigin'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab, DeskMessage } from './BrowserTab'
import { addForDesk, openOnDesk, reloadDesk } from './deskRequests'
import { errorText } from './errorText'

/** Tells of a failure in the answer. */
async function answerFor(work: Promise<void>): Promise<NavigationResult> {
  try {
    await work
    return { success: true }
  } catch (error) {
    logger.warn('Failed to open on the desk:', error)
    return { success: false, error: errorText(error) }
  }
}

/** Remembers what was in front, for the way back from the conversation. */
function openChat(manager: BrowserManager, originRoute: string | undefined, send: DeskMessage) {
  const agentChatOrigin = originOf(manager.getActiveTab()?.url ?? '', originRoute)
  return answerFor(
    openOnDesk(manager, (desk) => {
      Object.assign(manager.getTabByWebContentsId(desk.id) ?? {}, { agentChatOrigin })
      send(desk)
    }),
  )
}

export const openNormalChat = (manager: BrowserManager, payload: OpenNormalChatPayload): Promise<NavigationResult> =>
  openChat(manager, payload.__originRoute, (desk) => {
    safeSendToWebContents(desk, 'desk:open-conversation', payload)
  })

export const openPersonalityChat = (
  manager: BrowserManager,
  { chatId, personalityId, __originRoute }: OpenPersonalityChatPayload,
): Promise<NavigationResult> =>
  openChat(manager, __originRoute, (desk) => {
    if (personalityId) safeSendToWebContents(desk, 'desk:open-character-chat', { personalityId, chatId })
    else if (chatId) safeSendToWebContents(desk, 'desk:chat-id', `chatId=${chatId}`)
  })

/** What a link to the service's desk asks for happens on the desk that is there. */
export const followDeskLink = (manager: BrowserManager, query: string): Promise<NavigationResult> =>
  answerFor(
    openOnDesk(manager, (desk) => {
      if (query) safeSendToWebContents(desk, 'desk:follow-link', query)
    }),
  )

export const openPersonalSpace = (manager: BrowserManager): Promise<NavigationResult> =>
  answerFor(openOnDesk(manager, (desk) => void safeSendToWebContents(desk, 'desk:open-personal-space')))

export async function openBotCenter(manager: BrowserManager): Promise<NavigationResult> {
  manager.activateTab(await manager.createTab(null, 'botcenter'))
  manager.updateTabsOptimized()
  return { success: true }
}

/** "no-reload" lets an open desk start a new conversation; every other mode loads the desk again. */
export const openHome = (manager: BrowserManager, mode: string): Promise<NavigationResult> =>
  answerFor(
    mode === 'no-reload'
      ? openOnDesk(manager, (desk) => void safeSendToWebContents(desk, 'desk:open-home'))
      : reloadDesk(manager),
  )

/** Back to where the shown conversation was opened. That page waits in its tab, unless it was closed. */
export async function agentChatGoBack(manager: BrowserManager, tab: BrowserTab | undefined): Promise<void> {
  const route = tab ? takeAgentChatOrigin(tab) : 'desk'
  if (route === 'desk') await openHome(manager, 'no-reload')
  else await manager.openActiveTab(null, route)
}

/** Files of the personal space. */
export const askAboutFiles = (
  manager: BrowserManager,
  files: readonly UploadFileRecord[],
  capability?: string,
): Promise<NavigationResult> =>
  answerFor(addForDesk(manager, (desk) => void safeSendToWebContents(desk, 'desk:ask-about-files', files, capability)))

/** Hands files to the composer of the desk. */
export const ensureDeskAndSendUploadInActiveTab = (
  manager: BrowserManager,
  files: unknown,
): Promise<NavigationResult> =>
  answerFor(addForDesk(manager, (desk) => void safeSendToWebContents(desk, 'desk:upload-files', files)))
