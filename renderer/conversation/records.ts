/** The records of one conversation. Their field names are those of the service, which stores and returns them. */
import type { DeepReportLiveContent } from '../markdown'
import type { AskedWith, QuestionPlugins } from './asking/questionContext'
import type { NewLineError, NewLineProcessItem, NewLineSession, NewLineToolItem } from './stream/types'

/** A file sent with a question: an upload of this page or an entry of the service. */
export interface ChatFileEntry {
  fileId?: string | number
  fileName?: string
  fileUrl?: string
  url?: string
  [field: string]: unknown
}

interface SharedFields {
  /** Newest records have the highest number. */
  conversationOrder?: number
  reqId?: string
  requestId?: string
  sameId?: string
  brotherIds?: string[]
  branchIndex?: number
  branchCount?: number
  chatId?: string | number | null
  treeId?: string | number
  businessType?: number
  /** A new topic begins after this record. */
  needDraw?: boolean
  mathProcessOpen?: boolean
  pictureLoading?: boolean
  protocolType?: number
  curBotId?: string
  resFunctionType?: string
  /** Fields that only later features read. */
  [field: string]: unknown
}

export interface ChatQuestionRecord extends SharedFields {
  origin: 'req'
  id?: string
  message: string
  sameReqId?: string
  originReqId?: string
  atBotId?: string
  quote?: string
  workflowType?: string
  chatFileList?: ChatFileEntry[]
  imageFileList?: ChatFileEntry[]
  artifacts?: ChatFileEntry[]
  attachmentUrls?: string[]
  /** 1 for a picture question, whose picture addresses are in `url`, joined by ",". */
  type?: number
  url?: string
  /** What plugins added, as long as the page remembers it. */
  plugins?: QuestionPlugins
  /** What else was chosen for it, as long as the page remembers it. */
  askedWith?: AskedWith
}

export interface ChatAnswerRecord extends SharedFields {
  origin: 'resp'
  sid?: string
  message: string
  chatFrom?: 'chat' | 'greet'
  /** 1 liked, 2 disliked. */
  status?: number
  tts?: string
  terminalStatus?: 'CANCELLED' | 'FAILED' | 'DONE' | 'ERROR'
  newLineData?: NewLineData
  /** Where the answer stands on the screen since its first word. */
  shownAs?: string
  /** Recommended along with the answer. */
  guide?: Record<string, unknown>
  /** A report that is being written; `step` is the kind of frame that came last. */
  liveReport?: Partial<DeepReportLiveContent> & { step: string }
  /** Why an answer of the older protocol ended too early. */
  failure?: string
}

export interface NewLineData {
  session: NewLineSession | null
  processItems: NewLineProcessItem[]
  tools: NewLineToolItem[]
  reasoning: string
  donePayload: Record<string, unknown> | null
  error: NewLineError | null
}

export type ChatRecord = ChatQuestionRecord | ChatAnswerRecord

/** One question with its answer, live or from the history. */
export interface NewLineTurn {
  key: string
  chatId: string | number | null
  request: ChatQuestionRecord | null
  response: ChatAnswerRecord | null
  processItems: NewLineProcessItem[]
  tools: NewLineToolItem[]
  reasoning: string
  answer: string
  donePayload: Record<string, unknown> | null
  error: NewLineError | null
  streaming: boolean
  cancelled: boolean
  liveStartedAtMs?: number
  recovering?: boolean
}

/** One topic of a conversation as the service returns it; the first one's id is the conversation's. */
export interface DialogTreeItem {
  chatId: string | number
  /** The current branch, oldest first. */
  historyList: ChatRecord[]
  businessType?: number
  chatFileListNoReq?: ChatFileEntry[]
  existChatImage?: boolean
  taskMemory?: unknown
  newChatType?: string
  enabledPluginIds?: string
  newHistory?: { conversationId?: string | number; messages?: unknown[]; chatting?: boolean }
  newHistoryList?: unknown[]
  normalizedNewHistoryTurns?: NewLineTurn[]
  /** The same as plain records, for reading only. */
  normalizedNewHistoryList?: ChatRecord[]
}
