import { getDefaultStore } from 'jotai'
import {
  type ChatSession,
  isChatAnswerLoading,
  lastChildChatIdAtom,
  mergedListDataAtom,
  treeListAtom,
  useChatStreamPhaseStore,
} from '../conversation'
import { currentChatId, reportAnswer } from '../conversationList'

/** Keeps the shared state in step, in which the rest of the page program reads the open conversation. */
export function mirrorChat(session: ChatSession): () => void {
  const { get, set } = getDefaultStore()
  const mirror = (): void => {
    const { mergedList, trees, answerLoading, answerComplete } = session.state
    set(mergedListDataAtom, mergedList)
    set(treeListAtom, trees)
    set(lastChildChatIdAtom, trees.at(-1)?.chatId ?? '')
    const { chatId, protocol, phase } = useChatStreamPhaseStore.getState()
    const isLostByLeaving = isChatAnswerLoading({
      answerLoading,
      answerCompleted: answerComplete,
      currentChatId: String(get(currentChatId)),
      runtimeChatId: chatId,
      protocol,
      phase,
    })
    reportAnswer('chat', { loading: answerLoading, complete: answerComplete, canBeLeft: !isLostByLeaving })
  }
  mirror()
  const ends = [session.subscribe(mirror), useChatStreamPhaseStore.subscribe(mirror)]
  return () => {
    for (const end of ends) end()
  }
}
