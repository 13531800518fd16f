import type { MessageType } from '../../chat/EditorChatMessage'
import { TextMessage } from './TextMessage'
import type { MessageRenderer } from './types'

/** Kinds that aren't named are drawn as text. */
const MESSAGE_RENDERERS: Partial<Record<MessageType, MessageRenderer>> = {}

export const getMessageRenderer = (type: MessageType): MessageRenderer => MESSAGE_RENDERERS[type] ?? TextMessage
