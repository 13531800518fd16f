/*
 * Draws a question as a bubble, with its selection control, its actions and its attachments around
 * it.
 */
import type { ReactNode } from 'react'
import { normalizeTurnAttachments, questionText, type ChatQuestionRecord } from '../../conversation'
import { AttachmentList } from '../files/AttachmentList'
import { FoldedText } from './FoldedText'
import css from './turn.module.css'

interface QuestionProps {
  request: ChatQuestionRecord
  /** In place of the text. */
  content?: ReactNode
  selection?: ReactNode
  actions?: ReactNode
}

/**
 * The folded text stands in only when content is undefined; a content of null leaves the bubble
 * empty.
 */
export function Question({
  request,
  content = <FoldedText text={questionText(request)} />,
  selection,
  actions,
}: QuestionProps) {
  // Attachments are worked out before the early return, because a question without text still
  // shows when it has some.
  const attachments = normalizeTurnAttachments(request)
  // a character speaks first
  if (!request.message && attachments.length === 0) return null
  return (
    <div role="group" aria-label="提问" className={css.question}>
      {selection}
      <div className={css.asked}>
        {request.message && (
          <div className={css.line}>
            <div className={css.beside}>{actions}</div>
            <div dir="auto" className={css.bubble}>
              {content}
            </div>
          </div>
        )}
        <AttachmentList attachments={attachments} />
      </div>
    </div>
  )
}
