/** The conversations that were looked at last: they are there at once when the user returns, and then loaded anew. */
import { getDefaultStore } from 'jotai'
import type { ChatState } from '../../conversation'
import { userInfo } from '../../shell/state/account'

const MOST = 5

type Shown = Pick<ChatState, 'turns' | 'mergedList' | 'trees'>

const shown = new Map<string, Shown>()
const keyOf = (chatId: string): string => `${getDefaultStore().get(userInfo)?.uid ?? ''}/${chatId}`

export function keepShown({ chatId, turns, mergedList, trees }: ChatState): void {
  if (!chatId || turns.length + mergedList.length === 0) return
  shown.delete(keyOf(chatId))
  shown.set(keyOf(chatId), { turns, mergedList, trees })
  const [oldest] = shown.keys()
  if (shown.size > MOST && oldest !== undefined) shown.delete(oldest)
}

export const shownBefore = (chatId: string): Shown | undefined => shown.get(keyOf(chatId))
