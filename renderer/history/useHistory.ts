import { useAtomValue } from 'jotai'
import { useCallback, useEffect, useState } from 'react'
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

interface KnownHistory {
  general: ChatListItem[]
  mixed: ChatListItem[]
  state: 'loading' | 'ready' | 'failed'
  reload: () => Promise<void>
}

/** All conversations, kept up to date. What is known stays when a load fails. */
export function useHistory(): KnownHistory {
  const general = useAtomValue(dialogListAtom)
  const mixed = useAtomValue(mixedChatListAtom)
  const generalLoad = useAtomValue(listLoadAtom)
  const mixedLoad = useAtomValue(mixedLoadAtom)
  const [wasLoaded, setWasLoaded] = useState(false)

  const reload = useCallback(async (): Promise<void> => {
    const loads = await Promise.allSettled([refreshConversations({ changed: true }), refreshMixedConversations()])
    for (const load of loads) if (load.status === 'rejected') console.warn('获取对话数据失败:', load.reason)
    setWasLoaded(true)
  }, [])
  useEffect(() => {
    void reload()
    const ends = [
      onPush('tab:history-activated', () => void reload()),
      onPush('desk:conversations-changed', () => void reload()),
    ]
    return () => {
      for (const end of ends) end()
    }
  }, [reload])

  const isKnown = wasLoaded || (general.length > 0 && mixedLoad.known)
  const isFailed = generalLoad.failed || mixedLoad.failed
  return { general, mixed, state: !isKnown ? 'loading' : isFailed ? 'failed' : 'ready', reload }
}
