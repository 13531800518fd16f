/** Stored conversations as the records and turns that the chat page shows. */
export { collectDoneArtifacts } from './doneArtifacts'
export { type HistoryFiles, historyFiles } from './historyFiles'
export {
  buildNewLineHistoryTurn,
  flattenNewLineTurns,
  groupNewLineHistoryTurns,
  normalizeNewHistoryLists,
} from './historyTurns'
export {
  branchIdAt,
  type ChatLists,
  mergeChatList,
  type MergedChat,
  numberRecords,
  WHOLE_CONVERSATION,
} from './mergeChatList'
export { buildTurnRequest, isTurnResponse, mergePendingRequest, type PendingRequest } from './pendingRequest'
export { type ConversationDetail, findChatHistoryDetail, isReconnectAllowed } from './reconnectDecision'
export {
  isNewLineHistoryItem,
  newLineHistoryPair,
  type NewLineHistoryPair,
  normalizeNewLineHistory,
  replayNewLineAnswers,
} from './storedAnswers'
