/*
 * Draws the conversation of the side panel. The Timeline gets questions, answers and buttons
 * through slots that are made once and hold on to the panel. Turns and the older records of
 * `mergedList` both end in AnswerActions, which subscribes to the session and the panel's state by
 * itself; so its buttons come and go although the slots never change. A retry goes back to the
 * panel, a rating to handleFeedbackClick.
 */
import { useEffect, useState, type ReactNode } from 'react'
import { useStore } from 'zustand'
import {
  ActionButton,
  AnswerParts,
  AnswerPlacesContext,
  FeedbackWindow,
  RetryWord,
  handleFeedbackClick,
  CitedSources,
  type ConversationSlots,
  NextAnswer,
  PageSlots,
  Timeline,
} from '../../answers'
import {
  answerText,
  type ChatAnswerRecord,
  type ChatQuestionRecord,
  firstText,
  isBusy,
  STOPPED,
  useChat,
} from '../../conversation'
import { copyText, MediaOnPress } from '../../markdown'
import { MultiModeModal } from '../../media'
import { onPicture } from '../../preview'
import { tell } from '../../shell/host'
import { type AiChatPanel, isAskedHere, newestSid } from './AiChatPanel'
import { MindMap } from './mindMap/MindMap'
import { readMindMap } from './mindMap/readMindMap'
import { openPressedPicture } from '../openPressedPicture'
import css from './PanelTurns.module.css'
import { panelPlaces as places } from './panelPlaces'

/**
 * Retry is offered below this count only: with 9 answers it shows, with 10 it is gone.
 */
const MOST_BRANCHES = 10

/** The questions and answers of the side panel. */
export function PanelTurns({ panel }: { panel: AiChatPanel }) {
  // they stay the same, so that a finished answer isn't drawn again
  const [slots] = useState((): ConversationSlots => ({
    waitingText: '回答中...',
    renderRequestContent: (request) => <Question request={request} />,
    renderActions: (turn) => {
      const { answer, error, response, request } = turn
      return (
        <AnswerActions
          panel={panel}
          answer={response}
          text={answer === error?.message ? '' : answer}
          failed={Boolean(error)}
        >
          {response && <AnswerParts at="actions" answer={response} question={request ?? undefined} turn={turn} />}
        </AnswerActions>
      )
    },
    // In `mergedList` an answer stands right before its question: the one at index 4 belongs to
    // the question at 5. A mind map whose text readMindMap can't take as an outline gives
    // undefined, just like the answer to another kind of question.
    renderLegacyAnswer: (answer, index) => {
      const question = panel.session.state.mergedList[index + 1]
      const roots = question?.resFunctionType === 'web-mind-map' && readMindMap(answer.message)
      return roots ? <MindMap roots={roots} /> : undefined
    },
    // A stopped answer passes an empty text, so it gets no copy button.
    renderLegacyActions: (answer) => {
      return (
        <AnswerActions
          panel={panel}
          answer={answer}
          text={answer.answerType === STOPPED ? '' : answerText(answer)}
          failed={Boolean(answer.failure)}
        >
          <AnswerParts at="actions" answer={answer} session={panel.session} />
        </AnswerActions>
      )
    },
  }))
  // Also the key of the feedback window below, which therefore starts afresh with each
  // conversation.
  const chatId = useChat(panel.session, (state) => state.chatId)
  // the panel is too narrow for them
  useEffect(() => onPicture(({ url }) => tell('image-viewer:open', url)), [])
  return (
    <PageSlots value={slots}>
      <AnswerPlacesContext value={places.answers}>
        <div onClick={openPressedPicture}>
          <MediaOnPress value>
            <Timeline session={panel.session} />
          </MediaOnPress>
          <div className={css.next}>
            <NextAnswer session={panel.session} />
          </div>
          <CitedSources conversation={chatId} />
          <MultiModeModal />
          <FeedbackWindow key={chatId} session={panel.session} />
        </div>
      </AnswerPlacesContext>
    </PageSlots>
  )
}

const Question = ({ request: { quote, message } }: { request: ChatQuestionRecord }) => (
  <>
    {quote && (
      <blockquote className={css.quote} title={quote}>
        {quote}
      </blockquote>
    )}
    {message}
  </>
)

interface AnswerActionsProps {
  panel: AiChatPanel
  /** Empty when there is nothing to copy. */
  text: string
  answer: ChatAnswerRecord | null
  failed?: boolean
  /** More buttons. */
  children: ReactNode
}

/** What can be done with a finished answer. */
function AnswerActions({ panel, text, answer, failed = false, children }: AnswerActionsProps) {
  // Without an id this is '', which is also what newestSid gives for a newest question whose
  // answer has none. That way a failed answer can still count as the last and be retried.
  const sid = firstText(answer?.sid)
  const isLast = useChat(panel.session, (state) => !isBusy(state) && newestSid(state) === sid)
  const locked = useChat(panel.session, (state) => !state.enabled)
  const branches = useStore(panel.state, (state) => state.branches)
  const wasAskedHere = useChat(panel.session, isAskedHere)
  // An undefined count means that the service hasn't told it, or that counting failed; retry stays
  // hidden then.
  const canRetry = isLast && wasAskedHere && branches !== undefined && branches < MOST_BRANCHES
  const retry = (): void => void panel.reAnswerPanelQuestion()
  // Stands after the hooks, which React needs in the same order on every draw. Older answers keep
  // their buttons while the panel is locked.
  if (isLast && locked) return null
  // With nothing to copy, a failed answer shows a retry word in place of the toolbar, or nothing
  // if it can't be retried.
  if (failed && !text.trim()) return canRetry && <RetryWord onClick={retry} />
  return (
    <div role="toolbar" aria-label="回答操作" data-playback="idle" className={css.actions}>
      {text.trim() && <ActionButton action="copy" label="复制回答" onClick={() => copyText({ text })} />}
      {canRetry && <ActionButton action="retry" label="重新回答" onClick={retry} />}
      {answer && sid && answer.answerType !== STOPPED && <Rating answer={answer} />}
      {children}
    </div>
  )
}

/**
 * `status` is compared with the one stored in the answer, `type` is what the feedback handler
 * gets.
 */
const ratings = [
  { action: 'like', label: '点赞', type: 'zan', status: 1 },
  { action: 'dislike', label: '点踩', type: 'cai', status: 2 },
] as const

/**
 * Any rating disables both buttons: with status 1 the first is pressed and neither can be clicked.
 * Without a status both are free.
 */
const Rating = ({ answer }: { answer: ChatAnswerRecord }) =>
  ratings.map(({ action, label, type, status }) => (
    <ActionButton
      key={action}
      action={action}
      label={label}
      pressed={answer.status === status}
      disabled={Boolean(answer.status)}
      onClick={({ currentTarget: anchor }) => handleFeedbackClick({ answer, type, anchor })}
    />
  ))
