/*
 * Chooses the component that draws a message by its type. The components take the same props, so a
 * caller can use whichever it gets without knowing the kind. A new kind needs an entry in the
 * table; until then it appears as text.
 */
import type { MessageType } from '../../chat/EditorChatMessage'
import { RewriteGroupMessage } from '../rewrites/RewriteGroupMessage'
import { ArticleMessage } from './ArticleMessage'
import { ComplexMessage } from './ComplexMessage'
import { ErrorMessage } from './ErrorMessage'
import { ImageMessage } from './ImageMessage'
import { FileMessage } from './MessageFiles'
import { SearchResultsMessage } from './SearchResultsMessage'
import { SystemMessage } from './SystemMessage'
import { TextMessage } from './TextMessage'
import { ThinkingChainMessage } from './ThinkingChainMessage'
import { ToolCallMessage } from './ToolCallMessage'
import type { MessageRenderer } from './types'

/** Kinds that aren't named are drawn as text. */
const MESSAGE_RENDERERS: Partial<Record<MessageType, MessageRenderer>> = {
  text: TextMessage,
  error: ErrorMessage,
  image: ImageMessage,
  file: FileMessage,
  thinking_chain: ThinkingChainMessage,
  article: ArticleMessage,
  complex: ComplexMessage,
  search: SearchResultsMessage,
  tool_call: ToolCallMessage,
  system: SystemMessage,
  rewrite_group: RewriteGroupMessage,
}

/**
 * The fallback also covers types that exist only at run time, such as one that the service sends
 * before the table knows it.
 */
export const getMessageRenderer = (type: MessageType): MessageRenderer => MESSAGE_RENDERERS[type] ?? TextMessage
