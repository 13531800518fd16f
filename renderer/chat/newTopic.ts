/*
 * Starts a new topic inside the open conversation: it asks the service for a new dialog, marks the
 * newest record with a divider and appends an empty tree under the new id. Old records stay in the
 * state.
 */
import { getDefaultStore } from 'jotai'
import { type ChatState, curDialogRound, isBusy, pictureBookLoadingAtom } from '../conversation'
import { restartDialog, tellAnswering } from '../conversationList'
import { tellFailure } from '../shell/tellFailure'
import type { ChatPage } from './ChatPage'
import { greetAiCharacter } from './companion'

/** The divider stands after the newest record, in whichever list that is. */
function withDivider({ mergedList, turns }: ChatState): Partial<ChatState> {
  const [record] = mergedList
  const turn = turns.at(-1)
  const { response } = turn ?? {}
  // A missing order counts as -1 and a tie goes to the stored record: turn 5 against record 4
  // marks the turn, 4 against 4 the record.
  const isTurnNewer = (response?.conversationOrder ?? -1) > (record?.conversationOrder ?? -1)
  if (turn && response && isTurnNewer) {
    return { turns: turns.with(-1, { ...turn, response: { ...response, needDraw: true } }) }
  }
  return record ? { mergedList: mergedList.with(0, { ...record, needDraw: true }) } : {}
}

/** Begins a new topic in the conversation: what was said before doesn't count for the next answer. */
export async function drawHistoryLine(page: ChatPage): Promise<void> {
  const { session } = page
  const { get, set } = getDefaultStore()
  if (get(pictureBookLoadingAtom) || (isBusy(session.state) && !session.state.pending)) {
    tellAnswering()
    return
  }
  const { chatId, trees, turns, mergedList } = session.state
  const last = trees.at(-1)
  const isEmpty = !last || (last.historyList.length === 0 && turns.length === 0)
  if (!chatId || isEmpty || mergedList.length + turns.length === 0) return
  try {
    const created = await restartDialog(chatId)
    // Another conversation may have been opened during the request, and the divider must not land
    // there.
    if (chatId !== session.state.chatId) return
    // Built from the state at this moment, since the one read before the request may be outdated.
    session.update((state) => ({
      ...withDivider(state),
      trees: created ? [...state.trees, { chatId: created.id, historyList: [] }] : state.trees,
    }))
    set(curDialogRound, 0)
    void greetAiCharacter(page, true)
  } catch (error) {
    tellFailure(error, '对话创建失败，请再试一次')
  }
}
