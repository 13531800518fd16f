import { formatDuration } from '../../chat/chatMessages'
import type { EditorChatMessage } from '../../chat/EditorChatMessage'

export const isRunning = ({ status }: EditorChatMessage): boolean => status === 'thinking' || status === 'streaming'

/** What the assistant thought before it answered. */
export function thoughtsOf({ content, metadata }: EditorChatMessage): string {
  const { currentStep, steps = [] } = content.thinkingChain ?? {}
  return metadata.thinking || currentStep || steps[0]?.content || steps[0]?.reason || ''
}

/** How long it thought, "12.3s"; less than a second isn't worth a word. */
export function thinkingTimeOf({ content, metadata }: EditorChatMessage): string {
  const milliseconds = metadata.thinkingDuration || content.thinkingChain?.totalTime || 0
  return milliseconds < 1_000 ? '' : formatDuration(milliseconds)
}
