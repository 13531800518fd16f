import { getDefaultStore } from 'jotai'
import { areRolesPendingAtom, type ChatSession } from '../conversation'
import { isBotMode, useBotStore } from '../conversationList'

/** What was said before is there, or didn't come. Also who is asked must be known, and who plays in a story. */
export function whenLoaded(session: ChatSession): Promise<void> {
  return new Promise((resolve) => {
    const store = getDefaultStore()
    const judge = (): void => {
      const isKnown = !store.get(isBotMode) || useBotStore.getState().botDetailInfo !== null
      if (session.state.history.loading || !isKnown || store.get(areRolesPendingAtom)) return
      for (const end of ends) end()
      resolve()
    }
    const ends = [session.subscribe(judge), useBotStore.subscribe(judge), store.sub(areRolesPendingAtom, judge)]
    judge()
  })
}
