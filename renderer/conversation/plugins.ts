/** The chat plugins that the open conversation has, and the ways to them. */
import { getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { chatFiles, plugins } from '../../shared/service/plugins'
import { conversationAtom, currentBotId, currentChatId } from '../conversationList'
import { CHATFILE_PLUGINID } from '../markdown'
import { call } from '../shell/api/call'
import { isWebAddress } from '../shell/openLink'
import { popups } from '../shell/popups'
import { userInfo } from '../shell/state/account'
import { parseFields } from './values'

const { get } = getDefaultStore()

/** Joined by commas. */
export const enabledPluginIds = conversationAtom('')

/** Gives the plugins to the conversation. False: the service took none. */
export async function installPlugins(pluginIds: Id[], chatListId: Id): Promise<boolean> {
  const installed = await call(plugins.enable, { body: { chatListId, pluginIds } })
  if (!installed?.length) return false
  enabledPluginIds.setIn(chatListId, pluginIds.join(','))
  return true
}

/** Gives a document to the conversation, whose questions are about it from now on. */
export async function keepDocument(fileId: Id, chatId: Id): Promise<void> {
  await call(chatFiles.save, { query: { fileId, chatId } })
  enabledPluginIds.setIn(chatId, CHATFILE_PLUGINID)
}

const KEY = 'deskPluginInfo'

/** Where the user was when a plugin's maker had to be asked. */
export interface PluginAuthState {
  infoId: Id
  /** The conversation; empty for a new one. */
  dialogId: Id
  /** Its agent. */
  botId: Id
  selectedPluginIds: Id[]
  uid: unknown
  /** When the user was sent there, in milliseconds since 1970. Earlier versions didn't keep it. */
  askedAt?: number
}

/** Leads to the plugin's own page, where the user allows it to act, and from there back to the desk, if there is one. */
export async function authorisePlugin(infoId: Id, selected: Id[] = []): Promise<void> {
  const place = { dialogId: get(currentChatId), botId: get(currentBotId), uid: get(userInfo)?.uid }
  const address = await call(plugins.install, { query: { infoId, redirectUri: '/desk' } })
  if (typeof address !== 'string' || !isWebAddress(address)) return
  const state: PluginAuthState = { infoId, ...place, selectedPluginIds: selected, askedAt: Date.now() }
  localStorage.setItem(KEY, JSON.stringify(state))
  void popups.message.warning('插件需要用户授权信息', 0.5, () => location.assign(address))
}

/** The user is back without an answer. From now on no address with a code can finish the consent. */
export const endAuthorisation = (): void => localStorage.removeItem(KEY)

/** What `authorisePlugin` kept, once. Another account doesn't finish what this one began. */
export function takeAuthorisation(): PluginAuthState | undefined {
  const state = parseFields(localStorage.getItem(KEY)) as PluginAuthState | undefined
  endAuthorisation()
  return state?.infoId && state.uid === get(userInfo)?.uid ? state : undefined
}
