import { getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import {
  adoptConversation,
  createConversation,
  currentBotId,
  currentChatId,
  isBotMode,
  onConversationChange,
  refreshConversations,
  stayHere,
} from '../conversationList'
import { tellFailure } from '../shell/tellFailure'

const { get } = getDefaultStore()

/** All files that are added before it exists wait for the same conversation. */
let pending: Promise<Id> | undefined
onConversationChange(() => (pending = undefined))

/** The open conversation, created if it is a new one. */
export async function findUploadConversation(): Promise<Id> {
  const open = get(currentChatId)
  if (open) return open
  if (!pending) {
    const creation = create(stayHere())
    pending = creation
    creation
      .catch((error: unknown) => tellFailure(error, '创建对话失败，请重试'))
      .finally(() => {
        if (pending === creation) pending = undefined
      })
  }
  return pending
}

async function create(isWanted: () => boolean): Promise<Id> {
  const companion = { botId: (get(isBotMode) && get(currentBotId)) || undefined }
  try {
    const { id } = await createConversation(companion, () => isWanted() && !get(currentChatId))
    adoptConversation(id)
    refreshConversations({ changed: true }).catch((error: unknown) => console.warn('The list was not loaded', error))
    return id
  } catch (error) {
    // a question may have got its conversation meanwhile
    const open = isWanted() && get(currentChatId)
    if (open) return open
    throw error
  }
}
