/*
 * Joins two separately loaded lists, held in atoms, into one view with a single state.
 * reloadHistory starts both loads; useHistory runs it on mount, at two pushes from the host and
 * for a retry after a failure. The results come back through the atoms, not through a return
 * value.
 */
import { useAtomValue } from 'jotai'
import { useEffect } from 'react'
import type { ChatListItem } from '../../shared/service/conversations'
import {
  dialogListAtom,
  listLoadAtom,
  mixedChatListAtom,
  mixedLoadAtom,
  refreshConversations,
  refreshMixedConversations,
} from '../conversationList'
import { onPush } from '../shell/host'
import { useRetryOnline } from '../shell/useRetryOnline'

interface KnownHistory {
  general: ChatListItem[]
  mixed: ChatListItem[]
  state: 'loading' | 'ready' | 'failed'
}

export async function reloadHistory(): Promise<void> {
  // One list can arrive though the other fails, and callers that drop the promise leave no
  // unhandled rejection.
  const loads = await Promise.allSettled([refreshConversations({ changed: true }), refreshMixedConversations()])
  for (const load of loads) if (load.status === 'rejected') console.warn('获取对话数据失败:', load.reason)
}

/** All conversations, kept up to date. What is known stays when a load fails. */
export function useHistory(): KnownHistory {
  const general = useAtomValue(dialogListAtom)
  const mixed = useAtomValue(mixedChatListAtom)
  const generalLoad = useAtomValue(listLoadAtom)
  const mixedLoad = useAtomValue(mixedLoadAtom)
  useEffect(() => {
    void reloadHistory()
    const ends = [
      onPush('tab:history-activated', () => void reloadHistory()),
      onPush('desk:conversations-changed', () => void reloadHistory()),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [])

  // General entries already there count as known during a reload; an empty general list does so
  // only when no load is running.
  const isKnown = mixedLoad.known && (general.length > 0 || !generalLoad.loading)
  const isFailed = generalLoad.failed || mixedLoad.failed
  const state = !isKnown ? 'loading' : isFailed ? 'failed' : 'ready'
  useRetryOnline(state === 'failed', () => void reloadHistory())
  return { general, mixed, state }
}
