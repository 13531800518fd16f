export { useAiCharacterStore, useBotStore, useCompanionName, useNormalChatInfoStore } from './agents'
export {
  type AnswerSource,
  isAnswering,
  judgeAnswering,
  onceIdle,
  onceSent,
  isAnsweringAnywhere,
  readDeskAnswerState,
  refuseToAsk,
  refuseToLeave,
  reportAnswer,
  reportHandedOver,
  tellAnswering,
  useIsAnswering,
} from './answering'
export { characterDeletion, deleteConversations, forgetDeleted, renameConversation } from './changeConversations'
export { type Companion, createConversation } from './createConversation'
export {
  forgetConversations,
  generalConversations,
  lastConversationWith,
  listLoadAtom,
  mixedConversations,
  mixedLoadAtom,
  refreshConversations,
  refreshMixedConversations,
} from './conversationLists'
export {
  type Capability,
  chatIdFromQuery,
  conversationName,
  type DeskMode,
  NO_CAPABILITY,
  type OpenableConversation,
} from './conversationRules'
export {
  batchDeleteDialog,
  cancelTaskAssistantConversation,
  generateConversationShareUrl,
  getBrothers,
  getDeepReportRecover,
  getChatHistoryTreeList,
  getHistoryTree,
  getNormalChatInfo,
  getOriginDialog,
  getTaskAssistantConversationMessages,
  renameChatListV2,
  restartDialog,
  saveQuickPromptInfo,
  setServiceType,
  shareQa,
  stopChat,
} from './conversationsApi'
export { keptAtom, placeAtom, placeOf } from './keptAtom'
export { changeTime, listedConversations, listedName, listedWithAgents, newestFirst } from './listedConversations'
export { markedConversations, taskConversations } from './markedConversations'
export {
  adoptConversation,
  cancelOpening,
  conversationAtom,
  type CompanionChat,
  type ConversationChange,
  onAdoption,
  followConversation,
  mayLeave,
  onConversationChange,
  openCompanion,
  openConversation,
  startNewConversation,
  stayHere,
} from './openConversation'
export { keepSpare } from './spareConversation'
export {
  answerLoad,
  currentBotId,
  currentChatId,
  deskModeAtom,
  dialogListAtom,
  isBotMode,
  isBotWeb,
  isCreateNewDialogAtom,
  mixedChatListAtom,
  type Opening,
  openingAtom,
  openingChatId,
  specialChatIdsAtom,
} from './state'
