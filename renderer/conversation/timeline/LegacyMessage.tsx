/*
 * Draws one older record as answer or question, depending on its origin. Being memoized, it is
 * drawn again when its message object, index or the page's slots change, so a record altered in
 * place would not show.
 */
import { memo, useContext } from 'react'
import type { ChatAnswerRecord, ChatRecord } from '../records'
import { CopyQuestion } from '../turns/CopyQuestion'
import { Question } from '../turns/Question'
import { ConversationAnswer } from './ConversationAnswer'
import { PageSlots } from './pageSlots'

interface LegacyMessageProps<T> {
  message: T
  index: number
}

/** A question or an answer of the older protocol. */
export const LegacyMessage = memo(function LegacyMessage({ message, index }: LegacyMessageProps<ChatRecord>) {
  if (message.origin === 'resp') return <Answer message={message} index={index} />
  return <Question request={message} actions={message.message && <CopyQuestion text={message.message} />} />
})

/**
 * The page's own renderer comes first; Markdown steps in only when it is absent or returns null or
 * undefined.
 */
function Answer({ message, index }: LegacyMessageProps<ChatAnswerRecord>) {
  const { renderLegacyAnswer, renderLegacyActions } = useContext(PageSlots)
  return (
    <div role="group" aria-label="回答">
      {renderLegacyAnswer?.(message, index) ?? <ConversationAnswer text={message.message} />}
      {renderLegacyActions?.(message, index)}
    </div>
  )
}
