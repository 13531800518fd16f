import { memo, useContext, useMemo } from 'react'
import {
  buildAnswerRecord,
  type ChatSession,
  useChat,
  type ChatAnswerRecord,
  type ChatRecord,
} from '../../conversation'
import { CopyQuestion } from '../turns/CopyQuestion'
import { Question } from '../turns/Question'
import { TopicDivider } from '../turns/TopicDivider'
import { LegacyAnswerView } from './LegacyAnswerView'
import { PageSlots } from '../pieces/pageSlots'

interface LegacyMessageProps<T> {
  session: ChatSession
  message: T
  /** Its place in the list; -1 for the running answer, which follows the session by itself. */
  index: number
}

/** A question or an answer of the older protocol. */
export const LegacyMessage = memo((props: LegacyMessageProps<ChatRecord>) => (
  <>
    <Message {...props} />
    {props.message.needDraw && <TopicDivider />}
  </>
))

function Message(props: LegacyMessageProps<ChatRecord>) {
  const { message } = props
  const { renderRequestContent, renderLegacySelection } = useContext(PageSlots)
  const answer = useChat(props.session, ({ mergedList }) => mergedList[props.index - 1])
  if (message.origin === 'resp') return <Answer {...props} message={message} />
  return (
    <Question
      request={message}
      content={renderRequestContent?.(message)}
      selection={answer?.origin === 'resp' && renderLegacySelection?.(answer)}
      actions={message.message && <CopyQuestion text={message.message} />}
    />
  )
}

/** One component for running and finished answers: a long text isn't drawn anew when it ends. */
function Answer({ session, message, index }: LegacyMessageProps<ChatAnswerRecord>) {
  const running = useChat(session, ({ legacy }) => (index < 0 ? legacy : null))
  const answer = useMemo(() => (running ? { ...message, ...buildAnswerRecord(running) } : message), [running, message])
  const question = useChat(session, ({ mergedList }) => mergedList[index + 1])
  return (
    <LegacyAnswerView
      session={session}
      answer={answer}
      question={question?.origin === 'req' ? question : undefined}
      index={index}
      running={index < 0}
    />
  )
}
