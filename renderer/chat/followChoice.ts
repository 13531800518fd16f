import { getDefaultStore } from 'jotai'
import { type ChatState, createdChat, curDialogRound, draftOf, isBusy, useChatStreamPhaseStore } from '../conversation'
import {
  currentChatId,
  deskModeAtom,
  isCreateNewDialogAtom,
  keepSpare,
  onConversationChange,
} from '../conversationList'
import type { ChatPage } from './ChatPage'
import { getHistory } from './history/getHistory'
import { keepShown, shownBefore } from './history/shownBefore'
import { mirrorChat } from './mirrorChat'

const atoms = getDefaultStore()

/** Shows whatever conversation is chosen, and leaves it with the page. */
export function followChoice(page: ChatPage): () => void {
  const endMirror = mirrorChat(page.session)
  const open = (): void => {
    const chatId = String(atoms.get(currentChatId))
    // a task opens on another page, which is about to take this one's place
    const isTask = chatId !== '' && atoms.get(deskModeAtom) === 'work'
    if (isTask || chatId === page.session.state.chatId) return
    leaveConversation(page)
    openConversation(page, chatId)
  }
  const follow = (): void => {
    const { state } = page.session
    // the empty page has got its conversation: there is nothing to load
    if (!state.chatId && atoms.get(isCreateNewDialogAtom)) page.session.update(createdChat(atoms.get(currentChatId)))
    else open()
  }
  open()
  const ends = [
    atoms.sub(currentChatId, follow),
    onConversationChange(({ chatId, newSession }) => {
      if (chatId) return
      leaveConversation(page)
      if (newSession) useChatStreamPhaseStore.getState().reset()
      resetChatWindow(page, '')
    }),
  ]
  return () => {
    for (const end of ends) end()
    leaveConversation(page)
    endMirror()
  }
}

/** Shows another conversation. A new one has no id yet. */
function openConversation(page: ChatPage, chatId: string): void {
  resetChatWindow(page, chatId)
  atoms.set(curDialogRound, 0)
  if (!chatId) return
  page.session.update({ ...shownBefore(chatId) })
  void getHistory(page)
}

/** An empty page. */
function resetChatWindow({ conversation }: ChatPage, chatId: string): void {
  conversation.clear(chatId)
  atoms.set(isCreateNewDialogAtom, false)
}

function leaveConversation(page: ChatPage): void {
  const { state } = page.session
  keepShown(state)
  if (isUnused(state)) keepSpare(state.chatId)
  page.loads++
  page.conversation.leave()
}

/** Nothing was asked in it, and nothing waits there. */
const isUnused = (state: ChatState): boolean =>
  state.chatId !== '' &&
  !draftOf(state.chatId).isSetToService &&
  !state.history.loading &&
  !state.history.failed &&
  !isBusy(state) &&
  [state.turns, state.mergedList].every(({ length }) => length === 0) &&
  draftOf(state.chatId).isBlank
