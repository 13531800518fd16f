import type { ComponentType } from 'react'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'

/** What draws one kind of message. Everything else it needs it has from `useAIEditor`. */
export interface MessageProps {
  message: EditorChatMessage
  /** Shows a document that an answer has made. */
  onFileIdChange: (fileId: string) => void
  /** What the reader does with a message, such as "rewrite.apply". */
  onMessageAction: (messageId: string, action: string, payload?: unknown) => void
}

export type MessageRenderer = ComponentType<MessageProps>
