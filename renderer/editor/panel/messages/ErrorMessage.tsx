/*
 * Draws the error of an answer as an alert, with its message read as Markdown.
 */
import { Icon } from '../../../shell/ui/marks/Icon'
import { MarkdownContent } from './MarkdownContent'
import css from './messages.module.css'
import { Missing } from './Missing'
import type { MessageProps } from './types'

/** Why there is no answer. */
export function ErrorMessage({ message: { content } }: MessageProps) {
  // Without an error object there is no alert at all; an error whose message is empty still gets
  // one, with a notice inside.
  if (!content.error) return <Missing>[错误内容缺失]</Missing>
  return (
    <div role="alert" className={css.error}>
      <Icon name="warning" size={16} />
      {content.error.message ? <MarkdownContent content={content.error.message} /> : <Missing>[空消息]</Missing>}
    </div>
  )
}
