import { ExclamationCircleOutlined } from '@ant-design/icons'
import { useContext } from 'react'
import { handleJsonAnswer } from '../../markdown'
import { STOPPED } from '../asking/answerRecord'
import { Thinking } from '../process/Thinking'
import css from '../turns/turn.module.css'
import { firstText } from '../values'
import { AnswerParts, type AnswerPartProps, AnswerPlacesContext } from './answerPlaces'
import { ConversationAnswer } from './ConversationAnswer'
import { PageSlots } from './pageSlots'

interface LegacyAnswerViewProps extends AnswerPartProps {
  /** Its place in the list, in which its question follows. */
  index: number
}

/** An answer of the older protocol: finished, as far as it has come, or in a conversation that is only read. */
export function LegacyAnswerView({ index, ...part }: LegacyAnswerViewProps) {
  const { renderLegacyAnswer, renderLegacyActions } = useContext(PageSlots)
  const { answer, running = false } = part
  return (
    <div role="group" aria-label="回答" aria-busy={running}>
      <AnswerParts at="above" {...part} />
      {renderLegacyAnswer?.(answer, index, running) ?? <Content {...part} />}
      <AnswerParts at="below" {...part} />
      {answer.failure && (
        <p role="alert" className={css.failure}>
          <ExclamationCircleOutlined aria-hidden />
          {answer.failure}
        </p>
      )}
      {answer.answerType === STOPPED && !running && <p className={css.note}>已停止回答</p>}
      {!running && renderLegacyActions?.(answer, index)}
    </div>
  )
}

function Content(part: AnswerPartProps) {
  const { answer, running = false } = part
  const place = useContext(AnswerPlacesContext).instead?.find(({ takes }) => takes(answer))
  if (place) return <place.Part {...part} />
  const { message: raw, logId, protocolType } = answer
  const message = protocolType === 1 ? textOfReport(raw) : raw
  if (!message.trim()) return running && <Thinking />
  return (
    <ConversationAnswer
      text={message}
      complete={!running}
      logId={firstText(logId)}
      content={firstText(answer.content) || undefined}
    />
  )
}

/** A finished report is stored as a list of records; while it runs, its text is there. */
function textOfReport(message: string): string {
  if (!message.startsWith('[')) return message
  const { itemAnswerMsg, drAnswerConfirm } = handleJsonAnswer(message)
  return itemAnswerMsg || drAnswerConfirm
}
