/*
 * Works out which actions suit an answer in the merged list and hands them to the shared toolbar,
 * where an undefined handler stands for an action that isn't offered. The question is looked up by
 * position, and retrying and sharing depend on it. Above the toolbar stands the document card,
 * within it the version switch and the additions of ChatBottomBar and AnswerParts. While an answer
 * is running or the conversation is closed, switching versions and choosing a retry mode are
 * disabled.
 */
import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import { ActionButton, AnswerParts, handleFeedbackClick, TurnActionToolbar } from '../../answers'
import { answerText, type ChatAnswerRecord, isBusy, STOPPED, useChat } from '../../conversation'
import { isBotMode, useAiCharacterStore, useBotStore } from '../../conversationList'
import { handleJsonAnswer } from '../../markdown'
import { trackDesktopEvent } from '../../shell/statistics'
import { Icon } from '../../shell/ui/marks/Icon'
import type { ChatPage } from '../ChatPage'
import { checkoutBranch } from '../history/checkoutBranch'
import { canReAnswer, reAnswer } from '../reAnswer'
import { EditorDocumentCard } from '../widgets/EditorDocumentCard'
import { ChatBottomBar } from './ChatBottomBar'
import { copyAnswer } from './copyAnswer'
import css from './LegacyActions.module.css'
import { LifeReportActions } from './LifeReportActions'
import { type RetryMode, RetryModeMenu } from './RetryModeMenu'
import { canBeShared } from './sharing/rounds'
import { hideShareHint } from './shareHint'
import { useReadButton } from './useReadButton'

interface LegacyActionsProps {
  page: ChatPage
  /**
   * Must be the answer at index in the session's mergedList, since the question is found from
   * there.
   */
  answer: ChatAnswerRecord
  /** Its place in the list, in which its question follows. */
  index: number
  onShare: (answer: ChatAnswerRecord) => void
}

/** What can be done with an answer of the older protocol, which may have several versions. */
export function LegacyActions({ page, answer, index, onShare }: LegacyActionsProps) {
  const isAnswering = useChat(page.session, isBusy)
  // Kept apart from isAnswering because the toolbar takes the two as separate props.
  const isClosed = useChat(page.session, ({ enabled }) => !enabled)
  const isWithAgent = useAtomValue(isBotMode)
  const isWithCharacter = useAiCharacterStore(({ isAiMode }) => isAiMode)
  const text = useMemo(() => answerText(answer), [answer])
  // The list has the newest first, so the answer at index 0 has its question at 1. Behind the last
  // entry this is undefined, and the answer counts as one without a question.
  const before = useChat(page.session, ({ mergedList }) => mergedList[index + 1])
  const reading = useReadButton(answer, text, false)
  // a character's greeting has none
  const question = before?.origin === 'req' && !before.isGreeting ? before : undefined
  // Reports differ in several ways: they are copied as such, have no retry menu and can be retried
  // only before they began.
  const isReport = answer.protocolType === 1
  // one that has begun may still be written, though its connection is lost
  const neverBegan = answer.message === '[]'
  // For a report the message must still be the empty list '[]'; other answers skip that condition.
  // In both cases a question is needed and canReAnswer has to agree.
  const canRetry = useChat(
    page.session,
    (state) => question !== undefined && (!isReport || neverBegan) && canReAnswer(state, answer, question),
  )
  // Rating, sharing and creating a book need an answer that has an id and wasn't stopped.
  const isWhole = Boolean(answer.sid) && answer.answerType !== STOPPED
  // Both fall back to an empty string, so a plain answer has no report buttons. A link found here
  // also takes away copying and the usual sharing.
  const { lifeLink = '', shareKey = '' } = useMemo(() => reportOf(answer), [answer])
  // The index counts from 0 and is shown from 1: index 1 of 3 reads "2 / 3" with both arrows
  // usable, and index 2 disables the next one. Without a count the switch is not shown.
  const { branchIndex = 0, branchCount = 0 } = answer
  // The plain retry button passes no mode, the menu passes the chosen one. The toolbar gets a
  // wrapper for the plain case, so a click event can't arrive as the mode.
  const askAgain = (mode?: RetryMode): void => {
    if (question) reAnswer(page, question, Boolean(answer.sid), mode)
  }
  // Relative to the version shown: -1 for the one before, 1 for the one after.
  const step = (by: number) => void checkoutBranch(page, answer, by)
  // Also the handler of the book button, so creating a book is counted as a share and reaches the
  // caller through onShare.
  const share = (): void => {
    void trackDesktopEvent('share_button_click')
    hideShareHint()
    onShare(answer)
  }
  // In a picture book the usual share action is withheld; the book button can take its place.
  const isBook = useBotStore(({ botDetailInfo }) => botDetailInfo?.channel === 'pictureBook')
  // Only the presence of createBook is asked here; it isn't called from this component.
  const canCreateBook = isBook && page.desk.places?.createBook !== undefined
  const openVedrix = page.desk.places?.openVedrix
  return (
    <>
      {openVedrix && <EditorDocumentCard answer={answer} onCardClick={openVedrix} />}
      <div className={css.actions}>
        {branchCount > 1 && (
          <div role="group" aria-label="回答版本" className={css.versions}>
            <ActionButton
              icon={<Icon name="chevron" size={16} />}
              label="上一个回答"
              disabled={isAnswering || isClosed || branchIndex === 0}
              onClick={() => step(-1)}
            />
            {branchIndex + 1} / {branchCount}
            <ActionButton
              icon={<Icon name="chevron" size={16} />}
              label="下一个回答"
              disabled={isAnswering || isClosed || branchIndex === branchCount - 1}
              onClick={() => step(1)}
            />
          </div>
        )}
        <TurnActionToolbar
          {...reading}
          disabled={isAnswering}
          closed={isClosed}
          failed={(Boolean(answer.failure) || answer.answerType === STOPPED) && !text.trim()}
          status={answer.status}
          onCopy={text.trim() && !lifeLink ? (event) => copyAnswer(event, text, isReport) : undefined}
          onRetry={question && canRetry ? () => askAgain() : undefined}
          retryMenu={
            question &&
            canRetry &&
            !isReport &&
            !isWithAgent &&
            !isWithCharacter && <RetryModeMenu disabled={isAnswering || isClosed} onReAnswer={askAgain} />
          }
          onFeedback={
            isWhole
              ? (kind, { currentTarget: anchor }) =>
                  handleFeedbackClick({ answer, anchor, type: kind === 'like' ? 'zan' : 'cai' })
              : undefined
          }
          onShare={isWhole && question && canBeShared(answer) && !lifeLink && !isBook ? share : undefined}
        >
          {canCreateBook && isWhole && !answer.pictureLoading && (
            <ActionButton icon={<Icon name="book" size={18} />} label="创建绘本" onClick={share} />
          )}
          {lifeLink && <LifeReportActions lifeLink={lifeLink} shareKey={shareKey} />}
          <ChatBottomBar page={page} answer={answer} question={question} text={text} />
          <AnswerParts at="actions" answer={answer} question={question} session={page.session} />
        </TurnActionToolbar>
      </div>
    </>
  )
}

/**
 * Only messages of protocol type 1 are parsed. Everything else, and a report without links, gives
 * an empty object, which keeps the destructuring above from failing.
 */
const reportOf = ({ protocolType, message }: ChatAnswerRecord) =>
  (protocolType === 1 && handleJsonAnswer(message).drReportLink) || {}
