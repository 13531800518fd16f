/** Stored conversations as the records and turns that the chat page shows. */
export { flattenNewLineTurns, normalizeNewHistoryLists } from './historyTurns'
export { numberRecords } from './mergeChatList'
export { mergePendingRequest } from './pendingRequest'
export { normalizeNewLineHistory } from './storedAnswers'
