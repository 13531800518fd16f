export { useAiCharacterStore, useBotStore } from './agents'
export { generalConversations } from './conversationLists'
export {
  batchDeleteDialog,
  createChatList,
  generateConversationShareUrl,
  getBrothers,
  getChatHistoryTreeList,
  getHistoryTree,
  queryQuickPromptInfo,
  renameChatListV2,
  saveQuickPromptInfo,
  stopChat,
} from './conversationsApi'
export { useNormalChatInfoStore } from './normalChatInfo'
export {
  answerComplete,
  answerLoad,
  currentBotId,
  currentChatId,
  dialogListAtom,
  initChatFlag,
  isBotMode,
  isBotWeb,
  isCreateNewDialogAtom,
  mixedChatListAtom,
  specialChatIdsAtom,
} from './state'
export { useDialogList } from './useDialogList'
