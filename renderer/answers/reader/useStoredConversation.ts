/*
 * Loads one stored conversation and follows the session while it is shown. Each effect run starts
 * at `loading` and ends as `loaded`, `failed` or `expired`; a new chat or a retry begins another
 * run.
 */
import { useEffect, useState } from 'react'
import { normalizeNewLineHistory, type DialogTreeItem } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'
import { getChatHistoryTreeList } from '../../conversationList'
import { onPush } from '../../shell/host'

/** "expired": somebody else has signed in. */
type Stored = { state: 'loading' | 'failed' | 'expired' } | { state: 'loaded'; trees: DialogTreeItem[] }

export function useStoredConversation(chatId: Id): { stored: Stored; retry: () => void } {
  const [stored, setStored] = useState<Stored>({ state: 'loading' })
  // Its value is never shown. It is a dependency of the effect, so raising it sends the request
  // again.
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    let isWanted = true
    const settle = (result: Stored): void => {
      if (isWanted) setStored(result)
    }
    // Takes the former chat's trees off the page before the new ones arrive.
    settle({ state: 'loading' })
    // An answer that isn't a list counts as a failure, just like a rejected request.
    getChatHistoryTreeList(chatId).then(
      (trees) => settle(Array.isArray(trees) ? { state: 'loaded', trees: normalizeNewLineHistory(trees) } : failed),
      () => settle(failed),
    )
    const endPush = onPush('statistics:session-changed', () => {
      // The state must be set before `isWanted` falls, because `settle` does nothing afterwards.
      // From then on a late answer can't bring the former user's records back.
      settle({ state: 'expired' })
      isWanted = false
    })
    return () => {
      isWanted = false
      endPush()
    }
  }, [chatId, attempt])
  return { stored, retry: () => setAttempt(attempt + 1) }
}
const failed: Stored = { state: 'failed' }
