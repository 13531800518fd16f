/** What the conversation screens share: chat, work mode and the read-only history. */
export { ConversationSkeleton } from './ConversationSkeleton'
export { ConversationViewport } from './ConversationViewport'
export { FilePreviewLayout } from './FilePreviewLayout'
export { MoreActionsMenu } from './MoreActionsMenu'
export { SendStopButton } from './SendStopButton'
