import type { Messages } from './messageList'

const MOST_CHATS = 100
const MOST_MESSAGES = 100_000

/** Conversations that were open in this page, the one used last at the end. */
const kept = new Map<string, Messages>()

export const chatMessageCache = {
  get(key: string): Messages | undefined {
    const messages = kept.get(key)
    if (messages) this.set(key, messages)
    return messages
  },
  set(key: string, messages: Messages): void {
    kept.delete(key)
    kept.set(key, messages)
    let size = [...kept.values()].reduce((sum, { length }) => sum + Math.max(1, length), 0)
    for (const [oldest, { length }] of kept) {
      if (kept.size <= MOST_CHATS && size <= MOST_MESSAGES) return
      kept.delete(oldest)
      size -= Math.max(1, length)
    }
  },
}
