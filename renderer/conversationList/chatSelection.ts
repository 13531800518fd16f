/** Steps by which the chat page comes from one kind of conversation to another. */
import { getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import { allPluginListAtom, pluginCardEnterAtom, selectedPluginIds, showPluginWelcomeAtom } from '../plugins'
import { curLeftPaneWin, currentBotId, currentChatId, isBotMode } from './state'
import { fileId } from '../uploads'
import { useAiCharacterStore } from './agents'

const { get, set } = getDefaultStore()

/** The lists of the side pane. */
export const PANE = { conversations: 1, agents: 2, characters: 3 } as const

export function selectNothing(): void {
  set(currentChatId, '')
  set(currentBotId, '')
}

export function selectAgentChat(chatId: Id, botId: Id): void {
  set(currentChatId, chatId)
  set(currentBotId, botId)
}

export function selectCharacterChat(chatId: Id, personalityId: Id): void {
  set(isBotMode, false)
  set(curLeftPaneWin, PANE.characters)
  set(currentChatId, Number(chatId))
  useAiCharacterStore.setState({ isAiMode: true, personalityId })
}

export function leaveAgentMode(): void {
  if (!get(isBotMode)) return
  set(isBotMode, false)
  set(curLeftPaneWin, PANE.conversations)
  set(currentBotId, '')
}

export function forgetPluginWelcome(): void {
  set(showPluginWelcomeAtom, false)
  set(pluginCardEnterAtom, false)
}

/** What was chosen for the former conversation doesn't go on in the next one. */
export function forgetChoices(): void {
  set(fileId, { id: '', name: '' })
  set(selectedPluginIds, [])
  set(allPluginListAtom, (plugins) => plugins.map((plugin) => ({ ...plugin, enabled: false })))
  useAiCharacterStore.setState({ isHotEnter: { item: {}, flag: false } })
}

export const scrollListToTop = (): void => document.getElementById('list-container')?.scrollTo({ top: 0 })
