import type { Id } from '../../shared/service/endpoint'
import { getChatHistoryTreeList } from '../conversationList'
import { handleJsonAnswer } from '../markdown'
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

/** Whether the newest answer of a stored conversation is a question of research, which the user hasn't answered. */
export async function waitsForUser(chatId: Id): Promise<boolean> {
  loadHistoryAhead(chatId)
  // whoever shows the conversation tells of a failure
  const trees = await ahead?.trees.catch(() => undefined)
  const newest = trees?.at(-1)?.historyList.at(-1)
  if (newest?.protocolType !== 1) return false
  const { drAnswerConfirm, drAnswerThink, itemAnswerMsg, drReportLink } = handleJsonAnswer(newest.message)
  return Boolean(drAnswerConfirm) && !drAnswerThink && !itemAnswerMsg && !drReportLink
}

async function read(chatId: Id): Promise<DialogTreeItem[] | undefined> {
  const stored = await getChatHistoryTreeList(chatId)
  return stored && numberRecords(normalizeNewHistoryLists(stored))
}
