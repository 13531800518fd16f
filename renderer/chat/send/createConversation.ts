import { getDefaultStore } from 'jotai'
import { batchDeleteDialog, createChatList, renameChatListV2 } from '../../conversationList'
import { CLIENT_ERROR, ClientError } from '../../shell/api'
import { currentChatId, isCreateNewDialogAtom } from '../../conversationList'
import type { ChatPage } from './ChatPage'
import type { PendingQuestion } from './newQuestion'

const NAME_LENGTH = 30

/** Gives a question that begins a conversation that conversation. */
export async function createConversation(page: ChatPage, pending: PendingQuestion): Promise<void> {
  if (page.session.state.chatId) return
  const created = await createChatList()
  if (!created) throw new ClientError(CLIENT_ERROR.business)
  if (!pending.isCurrent()) {
    await batchDeleteDialog([created.id])
    return
  }
  pending.createdChatId = created.id
  const chatId = String(created.id)
  // known to the page before it is chosen: nothing is to be loaded
  page.session.update(({ live }) => ({
    chatId,
    trees: [{ chatId: created.id, historyList: [] }],
    live: live && { ...live, request: { ...live.request, chatId } },
  }))
  const { set } = getDefaultStore()
  set(isCreateNewDialogAtom, true)
  set(currentChatId, created.id)
}

/** The list shows the conversation by its first question. */
export async function nameConversation(page: ChatPage, chatListId: string, question: string): Promise<void> {
  try {
    await renameChatListV2({ chatListId, chatListName: question.slice(0, NAME_LENGTH), autoRename: true })
  } catch (error) {
    console.warn('The new conversation got no name', error)
  }
  await page.refreshList('rename')
}
