import { getDefaultStore } from 'jotai'
import { answerComplete, answerLoad } from '../conversationList'
import { lastChildChatIdAtom, mergedListDataAtom, treeListAtom } from '../conversation'
import type { ChatSession } from '../conversation'

/** Keeps the shared state in step, in which the rest of the page program reads the open conversation. */
export function mirrorChat(session: ChatSession): () => void {
  const { set } = getDefaultStore()
  const mirror = (): void => {
    const { mergedList, trees, answerLoading, answerComplete: isComplete } = session.state
    set(mergedListDataAtom, mergedList)
    set(treeListAtom, trees)
    set(lastChildChatIdAtom, trees.at(-1)?.chatId ?? '')
    set(answerLoad, answerLoading)
    set(answerComplete, isComplete)
  }
  mirror()
  return session.subscribe(mirror)
}
