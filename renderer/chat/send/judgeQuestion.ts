import type { ChatState } from '../../conversation'

/** "wait": the user sees why. "reload": the conversation has to be there first. */
export type Verdict = 'ask' | 'wait' | 'reload' | 'empty'

/** Whether a question may be asked now. */
export function judgeQuestion(state: ChatState, text: string): Verdict {
  const { history, enabled, answerComplete, pending } = state
  if (history.loading) return 'wait'
  if (history.failed) return 'reload'
  if (pending || !answerComplete || !enabled) return 'wait'
  return text.trim() ? 'ask' : 'empty'
}
