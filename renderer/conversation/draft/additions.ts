/** What other rooms say about the next question, and what they have against it. */
import type { ChatState } from '../ChatSession'
import type { Question } from '../asking/question'
import type { QuestionContext, QuestionPlugins } from '../asking/questionContext'

/** Each waits in the draft of its conversation and goes along with the next question alone: `draft.add({ … })`. */
export interface Additions extends Pick<QuestionContext, 'slideTemplate' | 'writing' | 'writingForm'> {
  /** The chosen plugins, with what was filled in for them. */
  plugins?: Omit<QuestionPlugins, 'enabled'>
}

/**
 * Why a question can't be asked as it is, in a sentence for the user; nothing when it may. It judges every question, also
 * those that weren't typed, so it looks at nothing but what it is given.
 */
export type RefusalRule = (question: Question, conversation: ChatState) => string | undefined
