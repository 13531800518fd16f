import { isRunning } from './answerState'
import { MarkdownContent } from './MarkdownContent'
import { MessageFiles } from './MessageFiles'
import { ThinkingPanel } from './ThinkingPanel'
import type { MessageProps } from './types'

/** Thoughts, and the answer that they led to. */
export const ThinkingChainMessage = ({ message }: MessageProps) => (
  <>
    <ThinkingPanel message={message} />
    {message.content.text && <MarkdownContent content={message.content.text} isComplete={!isRunning(message)} />}
    <MessageFiles files={message.content.attachments} />
  </>
)
