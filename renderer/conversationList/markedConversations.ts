/** What this client notes of conversations since the service doesn't tell it; all windows share it. */
import type { Id } from '../../shared/service/endpoint'

/** The newest: older ones are hardly seen again. */
const MOST = 2_000

export interface MarkedConversations {
  has: (chatId: Id) => boolean
  mark: (chatId: Id, isMarked?: boolean) => void
}

/** @param key of the local storage */
export function markedConversations(key: string): MarkedConversations {
  let text: string | null = null
  let marked = new Set<string>()
  /** Another window may have written; a list of conversations asks a thousand times in a row. */
  const read = (): ReadonlySet<string> => {
    const now = localStorage.getItem(key)
    if (now !== text) marked = new Set(parseIds(now))
    text = now
    return marked
  }
  const has = (chatId: Id): boolean => read().has(String(chatId))
  const mark = (chatId: Id, isMarked = true): void => {
    if (chatId === '' || has(chatId) === isMarked) return
    const id = String(chatId)
    const ids = isMarked ? [id, ...read()] : [...read()].filter((known) => known !== id)
    localStorage.setItem(key, JSON.stringify(ids.slice(0, MOST)))
  }
  return { has, mark }
}

function parseIds(text: string | null): string[] {
  try {
    const list: unknown = JSON.parse(text ?? '[]')
    return Array.isArray(list) ? list.map(String) : []
  } catch {
    return []
  }
}

/** Tasks: lists don't say how a conversation was begun. */
export const taskConversations = markedConversations('task-conversations')
