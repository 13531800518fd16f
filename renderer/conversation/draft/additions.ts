/** What other rooms say about the next question, and what they have against it. */
import type { ChatState } from '../ChatSession'
import type { Question } from '../asking/question'
import type { ChatDraft } from './ChatDraft'
import type { QuestionContext, QuestionPlugins } from '../asking/questionContext'

/** Each waits in the draft of its conversation and goes along with the next question alone: `draft.add({ … })`. */
export interface Additions extends Pick<QuestionContext, 'slideTemplate' | 'writing' | 'writingForm'> {
  /** The chosen plugins, with what was filled in for them. */
  plugins?: Omit<QuestionPlugins, 'enabled'>
}

/**
 * Why a question can't be asked as it is, in a sentence for the user; undefined when it may, and empty when the user sees
 * why. It judges every question, also those that weren't typed, so it looks at nothing but what it is given.
 * @param draft the one that is about to be sent; absent for a question of its own
 */
export type RefusalRule = (question: Question, conversation: ChatState, draft?: ChatDraft) => string | undefined

/** By the first of the rules that has something against it. */
export function refusalOf(
  rules: readonly RefusalRule[],
  question: Question,
  conversation: ChatState,
  draft?: ChatDraft,
): string | undefined {
  for (const rule of rules) {
    const refusal = rule(question, conversation, draft)
    if (refusal !== undefined) return refusal
  }
  return undefined
}
