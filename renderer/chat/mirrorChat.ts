import { getDefaultStore } from 'jotai'
import { type ChatSession, followAnswers, lastChildChatIdAtom } from '../conversation'

/** Keeps the shared state in step, in which the rest of the page program reads the open conversation. */
export function mirrorChat(session: ChatSession): () => void {
  const { set } = getDefaultStore()
  const mirror = (): void => set(lastChildChatIdAtom, session.state.trees.at(-1)?.chatId ?? '')
  mirror()
  const ends = [session.subscribe(mirror), followAnswers(session, 'chat')]
  return () => {
    for (const end of ends) end()
  }
}
