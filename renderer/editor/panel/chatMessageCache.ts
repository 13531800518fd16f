import type { Id } from '../../../shared/service/endpoint'
import type { Messages } from './messageList'

const MOST_CHATS = 100
const MOST_MESSAGES = 100_000

/** Conversations that were open in this page, the one used last at the end. */
const kept = new Map<Id, Messages>()

export const chatMessageCache = {
  get(chatId: Id): Messages | undefined {
    const messages = kept.get(chatId)
    if (messages) this.set(chatId, messages)
    return messages
  },
  set(chatId: Id, messages: Messages): void {
    kept.delete(chatId)
    kept.set(chatId, messages)
    let size = [...kept.values()].reduce((sum, { length }) => sum + Math.max(1, length), 0)
    for (const [oldest, { length }] of kept) {
      if (kept.size <= MOST_CHATS && size <= MOST_MESSAGES) return
      kept.delete(oldest)
      size -= Math.max(1, length)
    }
  },
}
