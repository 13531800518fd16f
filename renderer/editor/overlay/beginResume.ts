/*
 * Creates a conversation, opens it in place of the current one and gives it a name. The caller
 * gets the id without waiting for the name, whose failure is only logged.
 */
import { getDefaultStore } from 'jotai'
import {
  adoptConversation,
  createConversation,
  currentChatId,
  refreshConversations,
  renameChatListV2,
  startNewConversation,
} from '../../conversationList'
import { tell } from '../../shell/host'

const { get } = getDefaultStore()

/** Begins a conversation for a résumé and makes it the open one. Rejects when the user went elsewhere meanwhile. */
export async function beginResume(isStillHere: () => boolean): Promise<string> {
  const open = get(currentChatId)
  // The user also counts as gone when the open conversation is no longer the one from the call.
  const { id } = await createConversation({}, () => isStillHere() && get(currentChatId) === open)
  if (open) startNewConversation({ mode: 'chat' })
  adoptConversation(id)
  tell('editor-conversation:resumed')
  void nameIt(String(id))
  return String(id)
}

async function nameIt(chatListId: string): Promise<void> {
  try {
    await renameChatListV2({ chatListId, chatListName: '简历生成', autoRename: false })
    await refreshConversations({ changed: true })
  } catch (error) {
    console.warn('The new conversation got no name', error)
  }
}
