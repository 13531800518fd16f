/** Hands files of the personal space to a conversation with an agent, in this page or in the desk's. */
import { getDefaultStore } from 'jotai'
import { CHAT_TYPE, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { createChatList } from './conversationsApi'
import { mixedConversations } from './conversationLists'
import { codeFileAtom } from '../uploads'
import { isBotMode, mixedChatListAtom } from './state'
import { useAiCharacterStore, useBotStore } from './agents'
import { tellFailure } from '../shell/tellFailure'
import { getQueryString } from '../shell/utilities'
import { usePersonalSpace } from '../space'
import { scrollListToTop, selectAgentChat } from './chatSelection'

const ENTRY = 'useJumpToBotKey'

export const storeFiles = (files: readonly UploadFileRecord[]): void =>
  localStorage.setItem(ENTRY, JSON.stringify(files))

function storedFiles(): UploadFileRecord[] {
  const files: unknown = JSON.parse(localStorage.getItem(ENTRY) ?? '[]')
  return Array.isArray(files) ? files : []
}

async function startAgentChat(botId: Id): Promise<void> {
  const created = await createChatList({ botId })
  usePersonalSpace.getState().setIsShowSpace(false)
  const list = await mixedConversations.reload()
  useBotStore.getState().setBotDialogList(list)
  const { set } = getDefaultStore()
  set(mixedChatListAtom, list)
  if (!created) return
  selectAgentChat(created.id, created.botId ?? botId)
  useAiCharacterStore.getState().setIsAiMode(false)
  set(isBotMode, true)
  scrollListToTop()
}

/** @param takeFile "1": the stored files go into a new conversation with the agent */
export async function handleSaveFile(botId: Id, takeFile: string): Promise<void> {
  if (takeFile !== '1') return
  const files = storedFiles()
  try {
    await startAgentChat(getQueryString('botId') ?? botId)
  } catch (error) {
    tellFailure(error, '错误，请稍后再试')
  }
  // the chat page empties the attachments when its conversation changes
  setTimeout(() => {
    const handed = files.map((file) => ({ ...file, businessType: CHAT_TYPE.DataAnalysis }))
    getDefaultStore().set(codeFileAtom, handed)
  }, 1000)
}
