/*
 * Connects a finished turn to the shared toolbar, and gives a growing answer a smaller one while
 * it is read aloud. Copying, retrying, rating and sharing work on the turn itself, whereas the
 * extra buttons need its response record and are left out without one. Ratings come from the
 * shared feedback object, whose dialog is opened from here.
 */
import { AnswerParts, TurnActionToolbar } from '../../answers'
import { collectDoneArtifacts, isBusy, type NewLineTurn, useChat } from '../../conversation'
import { copyText } from '../../markdown'
import { trackDesktopEvent } from '../../shell/statistics'
import { answerSpeaker, useReadAloud } from '../../speech'
import type { ChatPage } from '../ChatPage'
import { retryTurn } from '../reAnswer'
import { ChatBottomBar } from './ChatBottomBar'
import type { TurnFeedback } from './feedback/useTurnFeedbackModal'
import { RetryModeMenu } from './RetryModeMenu'
import { useReadButton } from './useReadButton'

interface TurnActionsProps {
  page: ChatPage
  turn: NewLineTurn
  /**
   * Shared by the caller: its statuses are looked up by the response's sid, and open starts a
   * rating.
   */
  feedback: TurnFeedback
  onShare: (turn: NewLineTurn) => void
}

/** What can be done with a finished answer. */
export function TurnActions({ page, turn, feedback, onShare }: TurnActionsProps) {
  const isAnswering = useChat(page.session, isBusy)
  const isClosed = useChat(page.session, ({ enabled }) => !enabled)
  const { response, answer, error, donePayload } = turn
  // Nothing worth keeping came: the answer only repeats the error, or it is blank and brought no
  // artifacts. An answer "Timeout" with the error "Timeout" counts as empty; a blank one with a
  // single artifact doesn't.
  const isEmpty = error?.message === answer || (!answer.trim() && collectDoneArtifacts(donePayload).length === 0)
  const reading = useReadButton(response, answer, true)
  // Takes precedence over the status in the response, so a rating just given shows although the
  // turn still carries the old one.
  const rated = feedback.statuses.get(response?.sid ?? '')
  return (
    <TurnActionToolbar
      {...reading}
      disabled={isAnswering}
      closed={isClosed}
      failed={isEmpty}
      status={rated ?? response?.status}
      onCopy={() => {
        // The statistics call isn't awaited, so copying goes on at once, within the click.
        void trackDesktopEvent('copy_button_click')
        copyText({ text: answer, successText: '复制成功' })
      }}
      onRetry={() => retryTurn(page, turn)}
      retryMenu={
        <RetryModeMenu disabled={isAnswering || isClosed} onReAnswer={(mode) => retryTurn(page, turn, mode)} />
      }
      onFeedback={(kind) => feedback.open(turn, kind)}
      onShare={() => {
        void trackDesktopEvent('share_button_click')
        onShare(turn)
      }}
    >
      {response && <ChatBottomBar page={page} answer={response} question={turn.request ?? undefined} text={answer} />}
      {response && (
        <AnswerParts
          at="actions"
          answer={response}
          question={turn.request ?? undefined}
          turn={turn}
          session={page.session}
        />
      )}
    </TurnActionToolbar>
  )
}

/** Under a growing answer that is read as it comes. */
export function ReadingActions({ text }: { text: string }) {
  // These two values alone drive the toolbar: it appears when reading starts and goes when reading
  // ends. Its read button can therefore only stop.
  const { playing, loading } = useReadAloud()
  if (!playing) return null
  return (
    <TurnActionToolbar
      readOnly
      disabled
      playing
      loading={loading}
      onCopy={() => copyText({ text, successText: '复制成功' })}
      onRead={() => answerSpeaker.stop()}
    />
  )
}
