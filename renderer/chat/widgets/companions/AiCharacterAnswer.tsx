/*
 * Draws what stands under a character's answer: a button for the report, if the answer carries
 * one, and the toolbar to copy, share and rate. Both are decided from the answer's own fields, its
 * place in the list and whether the session is enabled. The report and sharing are left to the
 * callbacks of the parent, while copying and feedback are handled here.
 */
import { Button } from 'antd'
import { useMemo } from 'react'
import { handleFeedbackClick, TurnActionToolbar } from '../../../answers'
import { answerText, asFields, type ChatAnswerRecord, firstText, STOPPED, useChat } from '../../../conversation'
import { copyText } from '../../../markdown'
import { isWebAddress } from '../../../shell/openLink'
import type { ChatPage } from '../../ChatPage'
import css from './companions.module.css'
import { Picture } from '../../../shell/ui/things/Picture'

interface AiCharacterAnswerProps {
  page: ChatPage
  answer: ChatAnswerRecord
  /** Its place in the list, newest first. */
  index: number
  openShare: (answer: ChatAnswerRecord) => void
  /**
   * Called without the answer, so the parent must know by itself which report is meant.
   */
  createReportProp: () => void
  /** The report is asked for or on its way. */
  isReporting: boolean
}

/** A button that leads to the character's report. */
const REPORT = 4

/** What can be done with an answer of a character. */
export function AiCharacterAnswer(props: AiCharacterAnswerProps) {
  const { page, answer, index, openShare, createReportProp, isReporting } = props
  // Matters for the newest answer alone: at index 0 the toolbar needs an enabled session, while
  // from index 1 on it is there regardless. A stopped answer has no toolbar in either case.
  const isEnabled = useChat(page.session, ({ enabled }) => enabled)
  const text = useMemo(() => answerText(answer), [answer])
  const button = asFields(answer.reportBtn)
  // Used when it is a web address; otherwise the button has no icon.
  const icon = firstText(button?.icon)
  // Either mark is enough: a sid such as greet_12 makes a greeting even without chatFrom. A
  // greeting can't be shared, but it can still be copied, and rated if it has a sid.
  const isGreeting = answer.chatFrom === 'greet' || firstText(answer.sid).includes('greet_')
  return (
    <>
      {button?.buttonType === REPORT && (
        <Button
          className={css.report}
          loading={isReporting}
          icon={isWebAddress(icon) ? <Picture src={icon} width={16} height={16} /> : undefined}
          onClick={createReportProp}
        >
          {firstText(button.noticeContent)}
        </Button>
      )}
      {answer.answerType !== STOPPED && (isEnabled || index > 0) && (
        <TurnActionToolbar
          status={answer.status}
          onCopy={text.trim() ? () => copyText({ text, successText: '复制成功' }) : undefined}
          onShare={isGreeting || !answer.sid ? undefined : () => openShare(answer)}
          onFeedback={
            answer.sid
              ? (kind, { currentTarget: anchor }) =>
                  handleFeedbackClick({ answer, anchor, type: kind === 'like' ? 'zan' : 'cai' })
              : undefined
          }
        />
      )}
    </>
  )
}
