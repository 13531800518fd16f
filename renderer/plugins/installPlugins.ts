import { getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { setPluginInfoId } from './pluginsApi'
import { enabledPluginIds } from './state'

/** Gives the plugins to the conversation. False: the service took none. */
export async function installPlugins(pluginIds: Id[], chatListId: Id): Promise<boolean> {
  const installed = await setPluginInfoId({ chatListId, pluginIds })
  if (!installed?.length) return false
  getDefaultStore().set(enabledPluginIds, pluginIds.join(','))
  return true
}
