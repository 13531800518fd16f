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

/** One of three versions of a passage. */
export interface RewriteModelTask {
  /** 1 to 3. */
  id: number
  /** Stands for a model that doesn't tell its name. */
  label: string
  modelName?: string
  content: string
  status: 'waiting' | 'generating' | 'completed' | 'error' | 'stopped'
  /** The service has said that its text is over. */
  isWhole?: boolean
  /** By it the service knows the version. */
  messageId?: string
  error?: string
}

/** Three versions of a passage, one of which may take its place. */
export interface RewriteGroup {
  originalText: string
  /** "润色" */
  rewriteType: string
  phase: 'instruction' | 'generating' | 'completed' | 'error'
  /** Introduces them. */
  instruction: string
  models: readonly RewriteModelTask[]
  selectedModelId?: number
  /** Why no version could be begun. */
  error?: string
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
  /** Of a question to which the service has sent no event yet: what else went along with it. */
  unanswered?: { fullText?: string; capabilities?: string[] }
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
