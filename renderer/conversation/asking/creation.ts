import { cutName } from '../../../shared/cutName'
import type { Id } from '../../../shared/service/endpoint'
import { batchDeleteDialog, createChatList, renameChatListV2 } from '../../conversationList'
import { CLIENT_ERROR, ClientError } from '../../shell/api'

/** A new conversation for a question; nothing when the question was given up meanwhile. */
export async function createConversation(isWanted: () => boolean, botId?: Id): Promise<number | undefined> {
  const created = await createChatList({ botId })
  if (!created) throw new ClientError(CLIENT_ERROR.business)
  if (isWanted()) return created.id
  await batchDeleteDialog([created.id])
  return undefined
}

/** Lists show the conversation by its first question. */
export async function nameConversation(chatListId: string, question: string): Promise<void> {
  if (!question.trim()) return
  try {
    await renameChatListV2({ chatListId, chatListName: cutName(question), autoRename: true })
  } catch (error) {
    console.warn('The new conversation got no name', error)
  }
}
