import { getDefaultStore } from 'jotai'
import { curDialogRound } from '../../conversation'
import { isCreateNewDialogAtom } from '../../conversationList'
import { useQuoteStore } from '../../markdown'
import { emptyChat } from '../../conversation'
import { useChatStreamPhaseStore } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { getHistory } from './getHistory'

/** Shows another conversation. A new one has no id yet. */
export function openConversation(page: ChatPage, chatId: string): void {
  resetChatWindow(page, chatId)
  getDefaultStore().set(curDialogRound, 0)
  useQuoteStore.getState().setQuoteContent('')
  if (chatId) void getHistory(page)
}

/** An empty page. */
export function resetChatWindow(page: ChatPage, chatId = page.session.state.chatId): void {
  page.session.update({ ...emptyChat, chatId })
  page.tellAnswerState({ loading: false, complete: true })
  getDefaultStore().set(isCreateNewDialogAtom, false)
}

/** Lets go of the conversation. A running answer goes on at the service, and can be returned to. */
export function leaveConversation(page: ChatPage): void {
  const { session, stream } = page
  const { chatId } = session.state
  const { protocol, phase, setPhase, reset } = useChatStreamPhaseStore.getState()
  if (stream && protocol === 'new_line' && phase !== 'terminal') setPhase('detached', chatId)
  else if (chatId) reset(chatId)
  session.generations.history++
  page.supersede()
  page.tellAnswerState({ loading: false, complete: true })
}
