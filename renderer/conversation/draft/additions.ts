/** What other rooms say about the next question, and what they have against it. */
import type { Fields } from '../values'
import type { ChatState } from '../ChatSession'
import type { Question } from '../asking/question'
import type { QuestionPlugins, WritingFacts } from '../asking/questionContext'
import type { Id } from '../../../shared/service/endpoint'

/** Each waits in the draft of its conversation and goes along with the next question alone: `draft.add({ … })`. */
export interface Additions {
  /** The chosen plugins, with what was filled in for them. */
  plugins?: Omit<QuestionPlugins, 'enabled'>
  /** For a question that makes slides. */
  slideTemplate?: Id
  /** For branded writing. */
  writing?: WritingFacts
  /** A form of the writing editor, which opens with the question in place of an answer. */
  writingForm?: Fields
}

/**
 * Why a question can't be asked as it is, in a sentence for the user; nothing when it may. It judges every question, also
 * those that weren't typed, so it looks at nothing but what it is given.
 */
export type RefusalRule = (question: Question, conversation: ChatState) => string | undefined
