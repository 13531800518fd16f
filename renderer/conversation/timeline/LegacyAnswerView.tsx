import { ExclamationCircleOutlined } from '@ant-design/icons'
import { useContext } from 'react'
import { STOPPED } from '../asking/answerRecord'
import type { ChatAnswerRecord } from '../records'
import css from '../turns/turn.module.css'
import { firstText } from '../values'
import { ConversationAnswer } from './ConversationAnswer'
import { PageSlots } from './pageSlots'

interface LegacyAnswerViewProps {
  answer: ChatAnswerRecord
  /** Its place in the list, in which its question follows. */
  index: number
  /** More of it is coming. */
  running?: boolean
}

/** An answer of the older protocol, whole or as far as it has come. */
export function LegacyAnswerView({ answer, index, running = false }: LegacyAnswerViewProps) {
  const { renderLegacyAnswer, renderLegacyActions } = useContext(PageSlots)
  const { message, failure, answerType } = answer
  const isStopped = answerType === STOPPED
  return (
    <div role="group" aria-label="回答" aria-busy={running}>
      {renderLegacyAnswer?.(answer, index, running) ??
        (message.trim() && <ConversationAnswer text={message} complete={!running} logId={firstText(answer.logId)} />)}
      {failure && (
        <p role="alert" className={css.failure}>
          <ExclamationCircleOutlined aria-hidden />
          {failure}
        </p>
      )}
      {isStopped && !running && <p className={css.note}>已停止回答</p>}
      {!running && renderLegacyActions?.(answer, index)}
    </div>
  )
}
