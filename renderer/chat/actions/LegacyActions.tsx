import { LeftOutlined, RightOutlined } from '@ant-design/icons'
import { Button } from 'antd'
import { copyText } from '../../markdown'
import type { ChatAnswerRecord } from '../../conversation'
import type { ChatPage } from '../ChatPage'
import { checkoutBranch } from '../history/checkoutBranch'
import { reAnswer } from '../reAnswer'
import { useChat } from '../../conversation'
import { AnswerParts, TurnActionToolbar } from '../../conversation'
import css from './LegacyActions.module.css'
import { cannotAsk } from './TurnActions'
import { useReadButton } from './useReadButton'

interface LegacyActionsProps {
  page: ChatPage
  answer: ChatAnswerRecord
  /** Its place in the list, in which its question follows. */
  index: number
}

/** What can be done with an answer of the older protocol, which may have several versions. */
export function LegacyActions({ page, answer, index }: LegacyActionsProps) {
  const isBusy = useChat(page.session, cannotAsk)
  const before = useChat(page.session, ({ mergedList }) => mergedList[index + 1])
  const reading = useReadButton(answer, answer.message, false)
  // a character's greeting has none
  const question = before?.origin === 'req' && before.message ? before : undefined
  const { branchIndex = 0, branchCount = 0 } = answer
  const step = (by: number) => void checkoutBranch(page, answer, by)
  return (
    <div className={css.actions}>
      {branchCount > 1 && (
        <div role="group" aria-label="回答版本" className={css.versions}>
          <Button
            type="text"
            size="small"
            aria-label="上一个回答"
            icon={<LeftOutlined />}
            disabled={isBusy || branchIndex === 0}
            onClick={() => step(-1)}
          />
          {branchIndex + 1} / {branchCount}
          <Button
            type="text"
            size="small"
            aria-label="下一个回答"
            icon={<RightOutlined />}
            disabled={isBusy || branchIndex === branchCount - 1}
            onClick={() => step(1)}
          />
        </div>
      )}
      <TurnActionToolbar
        {...reading}
        disabled={isBusy}
        onCopy={() => copyText({ text: answer.message, successText: '复制成功' })}
        onRetry={question && (() => reAnswer(page, question, Boolean(answer.sid)))}
      >
        <AnswerParts at="actions" answer={answer} question={question} session={page.session} />
      </TurnActionToolbar>
    </div>
  )
}
