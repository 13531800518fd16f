/*
 * Draws the text of a message, as Markdown unless the metadata turns that off, and its files
 * below. While the message runs, the Markdown is told that more may come.
 */
import { isRunning } from './answerState'
import { MarkdownContent } from './MarkdownContent'
import css from './messages.module.css'
import { MessageFiles } from './MessageFiles'
import { Missing } from './Missing'
import type { MessageProps } from './types'

/** Also for kinds that nobody knows. */
export function TextMessage({ message }: MessageProps) {
  const { content, metadata } = message
  const { text = '', attachments = [] } = content
  // Files alone are enough: the placeholder needs both to be absent.
  if (!text && attachments.length === 0) return <Missing>[空消息]</Missing>
  return (
    <>
      {metadata.ui?.enableMarkdown === false ? (
        <p className={css.plain}>{text}</p>
      ) : (
        <MarkdownContent content={text} isComplete={!isRunning(message)} />
      )}
      <MessageFiles files={attachments} />
    </>
  )
}
