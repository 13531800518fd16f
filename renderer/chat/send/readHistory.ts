/*
 * Loads the stored conversation and replaces the session's trees, older records and turns with it,
 * unless a newer load began or the conversation was left meanwhile.
 */
import { mergeChatList, normalizeNewHistoryLists, numberRecords, WHOLE_CONVERSATION } from '../../conversation'
import { loadHistory } from '../../conversation'
import type { ChatPage } from './ChatPage'
import { restoreFiles } from './restoreFiles'

/** Shows the open conversation as the service has it. False: another load or another conversation made this one void. */
export async function readHistory(page: ChatPage): Promise<boolean> {
  const { session, desk } = page
  const { chatId } = session.state
  // Raised once, before any waiting: getHistory remembers the count before the call, say 4, and
  // treats a failure as its own only while it is 5.
  const turn = ++session.generations.history
  const stored = await loadHistory(chatId)
  // Comes before the check for a missing conversation, so a void load doesn't throw.
  if (turn !== session.generations.history) return false
  if (!stored) throw new Error('The service has no such conversation')

  const trees = numberRecords(normalizeNewHistoryLists(stored))
  const merged = mergeChatList(session.state, trees, WHOLE_CONVERSATION)
  session.update({
    trees,
    mergedList: merged?.mergedList ?? [],
    turns: trees.flatMap(({ normalizedNewHistoryTurns = [] }) => normalizedNewHistoryTurns),
  })
  restoreFiles(chatId, trees)
  if (merged?.loaded === 1) desk.onRename().catch((error: unknown) => console.warn('The list was not loaded', error))
  return true
}
