import type { Id } from '../../../shared/service/endpoint'
import type { HistoryAttachment, ReferenceFile, SentAttachment } from '../../../shared/service/editor'

export interface ChatPicture {
  url: string
  alt: string
}

export interface ThinkingChain {
  /** Times in milliseconds. */
  steps: { step: number; content: string; reason: string; elapsedTime?: number; startTime?: number }[]
  totalTime: number
  currentStep?: string
}

export interface ChatArticle {
  title: string
  /** Markdown. */
  content: string
  isGenerating: boolean
}

export interface RewriteCard {
  modelId: string
  modelName: string
  label: string
  content: string
  wordCount: number
  isSelected: boolean
  isExpanded: boolean
  rewriteType: string
  originalText: string
}

/** Stored calls and live ones name the same things differently. */
export interface ChatToolCall {
  type?: 'function'
  name?: string
  toolName?: string
  /** Absent: it is over. */
  status?: string
  /** In milliseconds. */
  elapsedTime?: number
  duration?: number
  parameters?: unknown
  result?: unknown
  error?: string
  metadata?: Record<string, unknown>
}

export interface SystemNotice {
  /** "info", "warning" ... */
  type: string
  message: string
  details?: string
  actions?: { type: string; label: string }[]
  timestamp?: Date
  metadata?: Record<string, unknown>
}

interface RewriteOrder {
  instruction: string
  originalText: string
  rewriteType: string
}

export interface RewriteGroup extends RewriteOrder {
  groupId: string
  variants: EditorChatMessage[]
  selectedVariantId?: string
  defaultSelectedId?: string
  ui?: Record<string, unknown>
}

/** An attachment of a question as it was sent, or a file that an answer brought along. */
export type ChatAttachment = Partial<SentAttachment> & HistoryAttachment & { contentLength?: number }

export interface ChatContent {
  text?: string
  quote?: string
  image?: ChatPicture
  images?: ChatPicture[]
  attachments?: ChatAttachment[]
  thinkingChain?: ThinkingChain
  article?: ChatArticle
  /** What stands before and behind an article. */
  introduction?: string
  summary?: string
  search?: { elapsedTime?: number; searchResults: unknown[] }
  toolCall?: ChatToolCall
  system?: SystemNotice
  error?: { code: string; message: string }
  rewriteInstruction?: RewriteOrder
  rewriteCard?: RewriteCard
  rewriteGroup?: RewriteGroup
}

export interface ChatMetadata {
  messageId?: string
  chatId?: Id
  /** Of a question; its answer is asked for with the same one. */
  requestId?: string
  replyId?: string
  sid?: string
  seqId?: Id
  questionFrom?: string
  model?: string
  /** Where the message came from. */
  sourceApi?: string
  quote?: string
  instruction?: string
  articleImageUrl?: string
  /** Of a picture that was asked for. */
  size?: string
  /** The user has ended the answer. */
  isStopped?: boolean
  replyType?: unknown
  protocolType?: unknown
  feedbackStatus?: unknown
  userSelect?: unknown
  elapsedTime?: number
  contentType?: string
  ui?: { showThinking?: boolean; enableMarkdown?: boolean }
  /** The reasoning so far; times in milliseconds, `thinkingTime` for reading. */
  thinking?: string
  thinkingStartTime?: number
  thinkingDuration?: number
  thinkingTime?: string
  /** The document that the answer made. */
  associatedFileId?: string
  /** The same on the notice that tells of it. */
  extractedFileId?: string
  fileName?: string
  articleTitle?: string
  referenceFiles?: ReferenceFile[]
  errorMsg?: string
  /** Of a placeholder for an answer that is given again. */
  messageType?: MessageType
  regenerateFrom?: string
  /** Of rewrites. */
  runId?: string
  modelSequence?: number
  originalMessageId?: string
  originalChatId?: Id
}

export type MessageType =
  | 'text'
  | 'image'
  | 'file'
  | 'thinking_chain'
  /** Text with attachments or a quote, or an answer with introduction, article and summary. */
  | 'complex'
  | 'tool_call'
  | 'error'
  | 'system'
  | 'article'
  | 'search'
  | 'quote'
  | 'rewrite_instruction'
  | 'rewrite_card'
  | 'rewrite_group'

export interface EditorChatMessage {
  id: string
  role: 'user' | 'assistant' | 'system'
  type: MessageType
  /** `pending`: stands for an answer that hasn't begun. */
  status: 'pending' | 'thinking' | 'streaming' | 'complete' | 'error'
  timestamp: Date
  content: ChatContent
  metadata: ChatMetadata
}
