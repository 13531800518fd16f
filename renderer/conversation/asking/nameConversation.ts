/*
 * Gives a conversation an automatic name cut from its question; blank text is skipped, and a
 * failed rename is only logged, so asking goes on.
 */
import { cutName } from '../../../shared/cutName'
import { renameChatListV2 } from '../../conversationList'

/** Lists show the conversation by its first question. */
export async function nameConversation(chatListId: string, question: string): Promise<void> {
  if (!question.trim()) return
  try {
    await renameChatListV2({ chatListId, chatListName: cutName(question), autoRename: true })
  } catch (error) {
    console.warn('The new conversation got no name', error)
  }
}
