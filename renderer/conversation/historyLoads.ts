import type { Id } from '../../shared/service/endpoint'
import { getChatHistoryTreeList } from '../conversationList'
import { normalizeNewHistoryLists, numberRecords } from './history'
import type { DialogTreeItem } from './records'

/** Milliseconds for which a load ahead counts as fresh, and for which a pointer's coming and its click share one. */
const FRESH = 5000
const ONE_CLICK = 2000

let ahead: { chatId: string; at: number; trees: Promise<DialogTreeItem[] | undefined> } | undefined

/** Fetches a conversation that is about to open, while the pointer is on its button or the desk asks how to open it. */
export function loadHistoryAhead(chatId: Id): void {
  if (ahead?.chatId === String(chatId) && Date.now() - ahead.at < ONE_CLICK) return
  // what the desk asks in the same moment is small, and shall not wait behind it
  const trees = new Promise((resolve) => setTimeout(resolve)).then(() => read(chatId))
  trees.catch(() => {}) // whoever takes it hears of the failure
  ahead = { chatId: String(chatId), at: Date.now(), trees }
}

/** The topics of a conversation, their records numbered; nothing when the service has no such conversation. */
export function loadHistory(chatId: string): Promise<DialogTreeItem[] | undefined> {
  const known = ahead
  ahead = undefined
  if (known?.chatId === chatId && Date.now() - known.at < FRESH) return known.trees
  return read(chatId)
}

async function read(chatId: Id): Promise<DialogTreeItem[] | undefined> {
  const stored = await getChatHistoryTreeList(chatId)
  return stored && numberRecords(normalizeNewHistoryLists(stored))
}
