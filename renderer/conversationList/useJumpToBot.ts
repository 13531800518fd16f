/** Hands files of the personal space to a conversation with an agent, in this page or in the desk's. */
import { getDefaultStore } from 'jotai'
import { useLocation } from 'react-router-dom'
import { CHAT_TYPE, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { tellFailure } from '../shell/tellFailure'
import { getQueryString } from '../shell/utilities'
import { mixedConversations, scrollListToTop } from './conversationLists'
import { createChatList } from './conversationsApi'
import { choose } from './openConversation'
import { mixedChatListAtom } from './state'

const ENTRY = 'useJumpToBotKey'

const storeFiles = (files: readonly UploadFileRecord[]): void => localStorage.setItem(ENTRY, JSON.stringify(files))

function storedFiles(): UploadFileRecord[] {
  const files: unknown = JSON.parse(localStorage.getItem(ENTRY) ?? '[]')
  return Array.isArray(files) ? files : []
}

/** @param takeFile "1": the stored files go into a new conversation with the agent */
export async function handleSaveFile(botId: Id, takeFile: string): Promise<void> {
  if (takeFile !== '1') return
  try {
    const created = await createChatList({ botId: getQueryString('botId') ?? botId })
    const list = await mixedConversations.reload()
    getDefaultStore().set(mixedChatListAtom, list)
    if (!created) return
    choose({
      chatId: created.id,
      botId: created.botId ?? botId,
      kind: 'agent',
      mode: 'chat',
      files: storedFiles().map((file) => ({ ...file, businessType: CHAT_TYPE.DataAnalysis })),
    })
    scrollListToTop()
  } catch (error) {
    tellFailure(error, '错误，请稍后再试')
  }
}

/** Hands files over to a conversation with an agent. */
export function useJumpToBot() {
  const { pathname } = useLocation()

  const jumpToBot = async (files: readonly UploadFileRecord[], botId: Id): Promise<void> => {
    storeFiles(files)
    if (pathname === '/desk' || pathname === '/') await handleSaveFile(botId, '1')
    // `getAllDialogList` completes it there
    else window.location.assign(`?botId=${encodeURIComponent(botId)}&takeFile=1#/desk`)
  }
  return { jumpToBot, handleSaveFile }
}
