import type { Id } from '../../shared/service/endpoint'
import { withUnsent } from './asking/unsent'
import type { ChatSession } from './ChatSession'
import { mergeChatList, WHOLE_CONVERSATION, withChoices } from './history/mergeChatList'
import type { DialogTreeItem, NewLineTurn } from './records'

/**
 * Whatever the service has stored is shown this way, together with the questions that it never got.
 * @param treeId the topic of which another version is given; without it the whole conversation is
 * @returns how many records of the older protocol there are
 */
export function showStored(session: ChatSession, given: DialogTreeItem[], treeId?: Id): number {
  const { chatId, turns } = session.state
  const merged = mergeChatList(session.state, given, treeId ?? WHOLE_CONVERSATION)
  if (!merged) return 0
  const { mergedList, trees, loaded } = merged
  session.update({
    trees,
    ...withUnsent(chatId, { mergedList, turns: treeId === undefined ? storedTurns(given, turns) : turns }),
  })
  return loaded
}

function storedTurns(given: DialogTreeItem[], shown: NewLineTurn[]): NewLineTurn[] {
  const turns = given.flatMap(({ normalizedNewHistoryTurns = [] }) => normalizedNewHistoryTurns)
  const requests = withChoices(
    turns.map(({ request }) => request),
    shown.map(({ request }) => request),
  )
  return turns.map((turn, index) => ({ ...turn, request: requests[index]! }))
}
