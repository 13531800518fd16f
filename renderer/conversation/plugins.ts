/** The chat plugins that the open conversation has, and the ways to them. */
import { getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { plugins } from '../../shared/service/plugins'
import { conversationAtom } from '../conversationList'
import { call } from '../shell/api/call'
import { popups } from '../shell/popups'

/** Joined by commas. */
export const enabledPluginIds = conversationAtom('')

/** Gives the plugins to the conversation. False: the service took none. */
export async function installPlugins(pluginIds: Id[], chatListId: Id): Promise<boolean> {
  const installed = await call(plugins.enable, { body: { chatListId, pluginIds } })
  if (!installed?.length) return false
  getDefaultStore().set(enabledPluginIds, pluginIds.join(','))
  return true
}

/** Leads to the plugin's own page, where the user allows it to act, and from there back to the desk. */
export async function authorisePlugin(infoId: Id, dialogId: Id, pluginIds: Id[] = []): Promise<void> {
  localStorage.setItem('deskPluginInfo', JSON.stringify({ infoId, dialogId, selectedPluginIds: pluginIds }))
  const address = await call(plugins.install, { query: { infoId, redirectUri: '/desk' } })
  if (typeof address !== 'string' || !/^https?:\/\//i.test(address)) return
  void popups.message.warning('插件需要用户授权信息', 0.5, () => location.assign(address))
}
