import type { ChatState } from '../conversation'

/** Nothing was asked yet. */
export const isEmptyChat = (state: ChatState): boolean =>
  !state.history.loading &&
  !state.history.failed &&
  state.answerComplete &&
  !state.answerLoading &&
  state.turns.length === 0 &&
  state.mergedList.length === 0 &&
  !state.live
