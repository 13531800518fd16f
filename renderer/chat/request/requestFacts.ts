import type { QuestionContext } from '../../conversation'
import type { Id } from '../../../shared/service/endpoint'

/** All that a request depends on beside the question's text. */
export interface RequestFacts extends QuestionContext {
  chatId: string
  /** Of the newest answer of the older protocol. */
  lastSid: string
  remembers: boolean
  taskMemory: { taskType?: string; sceneId?: string; intent?: string }
  thinksDeeply: boolean
  searches: boolean
  clientType?: string
  locale?: 'zh' | 'en'
  /** Nothing was asked in the conversation before. */
  isFirst?: boolean
  /** Another answer to a question that has one, or the question in other words. */
  again?: { isEdited: boolean }
  /** Uploaded for the question; the first one counts where only one can go. */
  files?: { fileId?: Id; fileUrl?: string }[]
  /** The conversation belongs to branded writing. */
  isWriting?: boolean
  /** The answer before the question is a step of a workflow. */
  isWorkflowOpen?: boolean
  /** The answer before the one that is given anew. */
  earlierSid?: string
}
