import { getDefaultStore } from 'jotai'
import type { CHAT_TYPE } from '../../shared/files'
import type { PluginRecord } from '../../shared/service/plugins'
import { authorisePlugin, openDraft } from '../conversation'
import { isBotMode, stayHere, useAiCharacterStore, useBotStore } from '../conversationList'
import { popups } from '../shell/popups'
import { tellFailure } from '../shell/tellFailure'
import { persistedLocale } from '../shell/texts/locale'
import { chatTypeAtom } from '../uploads'
import { pluginDialogs } from './pluginDialogs'
import { getPluginMarketEntity, getPluginMarketList } from './pluginsApi'
import { openDialogAtom, pluginInUseAtom } from './state'

const { get, set } = getDefaultStore()

/** Plugins whose makers have just been asked in vain. They are asked again only when a question needs it. */
const refused = new Set<string>()
export const dontAskAgain = (infoId: string): void => void refused.add(infoId)

/** The market's record of a plugin; it may have others than those that it lists. */
async function findPlugin(pluginId: string): Promise<PluginRecord | undefined> {
  const listed = (await getPluginMarketList('market', 1))?.list?.find((plugin) => String(plugin.pluginId) === pluginId)
  return listed ?? (await getPluginMarketEntity(pluginId))
}

/** Plugins speak Chinese, and neither with characters nor about attached files. */
export const arePluginsOn = (fileKind: CHAT_TYPE | null, isWithCharacter: boolean): boolean =>
  persistedLocale !== 'en' && fileKind === null && !isWithCharacter

const areOnHere = (): boolean => arePluginsOn(get(chatTypeAtom).type, useAiCharacterStore.getState().isAiMode)

/** For a plugin that an address asks for. */
export async function chooseWishedPlugin(pluginId: string): Promise<void> {
  if (areOnHere()) await choosePlugin(pluginId)
  else void popups.message.info(persistedLocale === 'en' ? 'Plugins work in Chinese only' : '有附件时不能使用插件')
}

let choosing: { isStillHere: () => boolean; end: Promise<void> } | undefined

/** The open agent answers with its plugin, also who types at once. Tried once for each opening. */
export function choosePluginOfAgent(): Promise<void> {
  const pluginId = useBotStore.getState().botDetailInfo?.pluginId
  if (!pluginId || !areOnHere() || !get(isBotMode) || get(pluginInUseAtom)) return Promise.resolve()
  if (!choosing?.isStillHere()) choosing = { isStillHere: stayHere(), end: choosePlugin(pluginId) }
  return choosing.end
}

/** The next question goes to the plugin, whose dialog opens if it has one. */
export async function choosePlugin(pluginId: string): Promise<void> {
  const isStillHere = stayHere()
  let plugin: PluginRecord | undefined
  try {
    plugin = await findPlugin(pluginId)
  } catch (error) {
    console.warn('The plugin was not found', error)
  }
  if (!isStillHere()) return
  if (!plugin) return void popups.message.error('插件没能打开，请稍后重试')
  if (!plugin.installFlag && !refused.has(String(plugin.infoId))) await install(plugin)
  if (!isStillHere()) return
  const draft = openDraft()
  draft.pictures.clear()
  draft.add({ plugins: { selected: [pluginId] } })
  if (pluginDialogs[pluginId]) set(openDialogAtom, { pluginId, isAgain: false })
}

async function install({ infoId, pluginId }: PluginRecord): Promise<void> {
  try {
    await authorisePlugin(infoId, [pluginId])
  } catch (error) {
    tellFailure(error, '插件安装失败')
  }
}
