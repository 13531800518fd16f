/*
 * Draws the user's side of a turn: an optional selection control, the text in its bubble, the
 * attachments and the actions.
 */
import type { ReactNode } from 'react'
import type { ChatQuestionRecord } from '../../records'
import { normalizeTurnAttachments } from '../../attachments'
import { AttachmentList } from './AttachmentList'
import css from './turn.module.css'

interface QuestionProps {
  request: ChatQuestionRecord
  /** In place of the text. */
  content?: ReactNode
  selection?: ReactNode
  actions?: ReactNode
}

/**
 * The default applies when content is undefined, as when TurnView has no renderRequestContent;
 * null would leave the bubble empty. Without a message there is no bubble, even if content is
 * given.
 */
export function Question({ request, content = request.message, selection, actions }: QuestionProps) {
  const attachments = normalizeTurnAttachments(request)
  return (
    <div role="group" aria-label="提问" className={css.question}>
      {selection}
      <div className={css.asked}>
        {request.message && <div className={css.bubble}>{content}</div>}
        <AttachmentList attachments={attachments} />
        <div className={css.quiet}>{actions}</div>
      </div>
    </div>
  )
}
