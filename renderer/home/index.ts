export { generalConversations, mixedConversations } from './conversationLists'
export { useDialogList } from './useDialogList'
export { useForceCreateDialog } from './useForceCreateDialog'
export { useJumpToBot } from './useJumpToBot'
