/** The writing editor's own service, which speaks another envelope than the rest. */
import { endpoint, type Id } from './endpoint'

export const EDITOR_SUCCESS = 200

/** `code` 200 is success; any other value is a refusal, whose `message` tells why. */
export interface EditorApiResponse<Data = unknown> {
  timestamp?: number | string
  code: number
  message: string
  data?: Data
}

/** Times as the service writes them: a text or milliseconds. */
export type ServiceTime = string | number

/** An article as the service keeps it. The two ids mark its origin in exported files. */
export interface ArticleRecord {
  title?: string
  /** Markdown. */
  content?: string
  /** HTML. Absent or empty: the Markdown counts. */
  richContent?: string
  produceId?: string
  propagateId?: string
  createdAt?: ServiceTime
  uploadTime?: ServiceTime
  version?: number
}

export interface ArticleToSave {
  fileId: string
  title: string
  content: string
  richContent?: string
}

export type SavedArticle = Pick<ArticleRecord, 'produceId' | 'propagateId' | 'createdAt' | 'uploadTime'>

/** Version 1 created the document. */
export interface VersionItem {
  version: number
  isCurrent: boolean
  uploadTime: ServiceTime
  title: string
}

export interface AttachmentUploadResult {
  url?: string
  fileId?: string
  attachmentId?: string
  contentType?: string
  fileName?: string
  fileSize?: number
  parseStatus?: number
}

/** A file that a question names. */
export interface SentAttachment {
  fileId: string
  contentType: string
  fileName: string
  url: string
}

export interface ChatCompletionRequest {
  chatId: Id
  content: string
  /** What is selected in the document. */
  quote?: string
  /** The whole document. */
  fullText?: string
  capabilities?: string[]
  /** Label of the chosen action, empty for a plain question. */
  instruction?: string
  uid?: number
  requestId?: string
  /** Which of three models answers. */
  modelSequence?: number
  attachments?: SentAttachment[]
  flushMessage?: boolean
  articleImageUrl?: string
  /** Of a picture to be drawn, "1280x720". */
  size?: string
}

/** A document that an answer has made, or a file that it brings along. */
export interface StreamedFile {
  fileId: string
  title: string
  content?: string
  contentType?: string
  url?: string
  fileSize?: number
  contentLength?: number
}

export interface ReferenceFile {
  title: string
  url: string
  source?: string
}

/** The data of one event of the completions stream; the events have no names of their own. */
export interface ChatStreamEvent {
  event: 'thinking' | 'message' | 'message_end' | 'terminate' | 'error' | 'file'
  chatId?: Id
  messageId?: Id
  modelName?: string
  createdAt?: ServiceTime
  thinking?: string
  content?: string
  files?: StreamedFile[]
  referenceFiles?: ReferenceFile[]
  errorMsg?: string
}

export interface HistoryQuestion {
  msgId?: Id
  content?: string
  attachments?: SentAttachment[]
  quote?: string
  instruction?: string
  articleImageUrl?: string
  createTime?: ServiceTime
  seqId?: Id
  questionFrom?: string
}

export interface HistoryAttachment {
  fileId?: string
  contentType?: string
  content?: string
  title?: string
  fileName?: string
  /** What stands around the article in an answer that held one. */
  start?: string
  summary?: string
}

export interface HistoryChoice {
  content?: { content?: unknown; contentType?: string; elapsedTime?: number }
  thinking?: { reason?: string; elapsedTime?: number }
  search?: { elapsedTime?: number; searchResults?: unknown[] }
  toolCall?: {
    tools?: { type?: string; funcDef?: { name?: string; parameters?: unknown } }[]
    elapsedTime?: number
  }
  attachments?: HistoryAttachment[]
}

export interface HistoryAnswer {
  msgId?: Id
  replyId?: Id
  sid?: string
  seqId?: Id
  model?: string
  replyType?: number | string
  protocolType?: number | string
  feedbackStatus?: number | string
  userSelect?: unknown
  createTime?: ServiceTime
  choices?: HistoryChoice[]
}

export interface ChatHistoryResponse {
  chatId: Id
  chatName?: string
  historyList?: { question?: HistoryQuestion; answer?: HistoryAnswer[] }[]
  /** The same in older answers. */
  msgList?: ChatHistoryResponse['historyList']
}

export interface ImageSize {
  id: Id
  /** "1280x720" */
  size: string
  /** "16:9" */
  description: string
  icon?: string
}

export interface ImageStyle {
  id: Id
  key: string
  description: string
  icon?: string
}

export interface ImageDicts {
  sizes?: ImageSize[]
  styles?: ImageStyle[]
  defaultSize?: string
  defaultStyle?: string
}

const path = (name: string) => `vedrix/${name}`

/** All of them answer in an `EditorApiResponse`, the completions in a stream of `ChatStreamEvent`s. */
export const editor = {
  /** For the header `X-Auth-baseParam`. */
  publicKey: endpoint<{ answer: { publicKey: string } }>('GET', path('encryption/public-key')),
  history: endpoint<{ query: { chatId: Id; sid?: string }; answer: ChatHistoryResponse }>(
    'GET',
    path('chat/history/chain'),
  ),
  article: endpoint<{ path: { fileId: string }; query: { version?: number }; answer: ArticleRecord }>(
    'GET',
    path('article/file/:fileId'),
  ),
  versions: endpoint<{ path: { fileId: string }; answer: { versions?: VersionItem[] } }>(
    'GET',
    path('article/file/:fileId/versions'),
  ),
  save: endpoint<{ body: ArticleToSave; answer: SavedArticle }>('POST', path('article/file/update')),
  /** Copies the stored article into the personal space; success has a `message`. */
  uploadToSpace: endpoint<{ body: { fileId: string } }>('POST', path('article/file/upload')),
  uploadAttachment: endpoint<{
    body: { file: File; chatId: Id; uid: Id; fileType?: string; originalName?: string }
    answer: AttachmentUploadResult
  }>('POST', path('attachment/upload'), 'multipart'),
  completions: endpoint<{ body: ChatCompletionRequest }>('POST', path('article/v1/chat/completions')),
  /** Answers the text that introduces three rewrites of a passage. */
  rewriteInstruction: endpoint<{ query: { quote: string; chatId: Id; requestId?: string }; answer: string }>(
    'GET',
    path('article/v1/chat/instruction/copyWriting'),
  ),
  chooseRewrite: endpoint<{ body: { messageId: Id; chatId: Id } }>(
    'POST',
    path('article/v1/chat/instruction/resultSelect'),
  ),
  imageDicts: endpoint<{ query: { type?: 'size' | 'style' }; answer: ImageDicts }>('GET', path('image/dicts')),
}
