import type { StreamProtocol } from './phaseStore'
import type { StreamPhase } from './types'

export interface RunningAnswer {
  outlineGenerating?: boolean
  answerLoading: boolean
  answerCompleted: boolean
  /** The conversation on screen. */
  currentChatId: string
  /** The conversation whose answer streams. */
  runtimeChatId: string
  protocol: StreamProtocol
  phase: StreamPhase | 'idle'
}

const resumable: readonly RunningAnswer['phase'][] = ['streaming', 'detached', 'reconnecting', 'cancelling']

/** Whether an answer runs that would be lost by leaving its conversation. Resumable ones wouldn't. */
export function isChatAnswerLoading(answer: RunningAnswer): boolean {
  const { currentChatId, runtimeChatId, phase } = answer
  if (answer.outlineGenerating) return true
  if (!answer.answerLoading && answer.answerCompleted) return false
  if (answer.protocol !== 'new_line') return true
  const isCurrent = currentChatId !== '' && runtimeChatId === currentChatId
  return isCurrent ? !resumable.includes(phase) : phase !== 'detached'
}
