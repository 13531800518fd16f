import type { NewLineTurn } from '../../../conversation'
import type { ShareEntry } from './shareSelection'

/** The rounds that can be shared: answered ones of a stored conversation, each once. */
export function buildShareEntries(turns: readonly NewLineTurn[]): ShareEntry[] {
  const entries = new Map<string, ShareEntry>()
  for (const [shareOrder, { request, response, chatId }] of turns.entries()) {
    const reqId = response?.newLineData?.session?.reqId.trim()
    const conversationId = Number(chatId)
    if (request && reqId && conversationId > 0 && !entries.has(reqId))
      entries.set(reqId, { conversationId, reqId, shareOrder })
  }
  return [...entries.values()]
}
