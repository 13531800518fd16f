/*
 * Draws one turn from top to bottom: the question if there is one, the process, the answer or its
 * failure, the artifacts and the actions. TurnView decides which actions apply and where they
 * stand. AnswerBody splits the turn into process items and answer text and shows how the answer
 * ended. Neither keeps state of its own, so what appears follows from the turn, the slots and the
 * context.
 */
import { memo, type ReactNode, useContext } from 'react'
import { type NewLineTurn, splitTurn } from '../../conversation'
import { ToolArtifactList } from '../files/ToolArtifactList'
import { showsAnswer } from '../sources/citingAnswers'
import { NewLineProcessView } from '../process/NewLineProcessView'
import { ToolPreviewOpener } from '../process/openToolPreview'
import { SmoothFold } from '../process/SmoothFold'
import { Thinking } from '../process/Thinking'
import { FailureLine } from './FailureLine'
import { Question } from './Question'
import { TopicDivider } from './TopicDivider'
import css from './turn.module.css'

/** What stands in and around the question and the answer of a turn. */
export interface TurnSlots {
  /** The answer's text, as far as it has come. */
  renderResult: (turn: NewLineTurn, answer: string) => ReactNode
  renderActions?: (turn: NewLineTurn) => ReactNode
  renderStreamingActions?: (turn: NewLineTurn) => ReactNode
  renderRequestContent?: (turn: NewLineTurn) => ReactNode
  renderRequestSelection?: (turn: NewLineTurn) => ReactNode
  renderRequestActions?: (turn: NewLineTurn) => ReactNode
}

interface TurnViewProps extends TurnSlots {
  turn: NewLineTurn
  /** The running answer can't be reached again. */
  recoveryFailed?: boolean
}

/** A question, the way to its answer, and the answer. */
export const TurnView = memo(function TurnView({ turn, recoveryFailed = false, ...slots }: TurnViewProps) {
  const { request, response, streaming, recovering = false, donePayload, error } = turn
  // Needs a response and a turn that neither streams nor recovers, so these actions never stand
  // beside the streaming ones.
  const actions = response && !recovering && !streaming && slots.renderActions?.(turn)
  // True when the error leaves nothing else to read: the answer is blank or merely repeats the
  // message. With the error "Timeout", the answer "Timeout" counts, but "Step 1 done" doesn't. The
  // actions then go into the failure line, otherwise below the artifacts, so they show once.
  const isOnlyFailure = error !== null && (!turn.answer.trim() || turn.answer === error.message)
  return (
    <>
      {request && (
        <Question
          request={request}
          content={slots.renderRequestContent?.(turn)}
          selection={slots.renderRequestSelection?.(turn)}
          actions={slots.renderRequestActions?.(turn)}
        />
      )}
      <div ref={showsAnswer({ turn })} role="group" aria-label="回答" aria-busy={streaming} className={css.answer}>
        <AnswerBody turn={turn} recoveryFailed={recoveryFailed} renderResult={slots.renderResult}>
          {isOnlyFailure && actions}
        </AnswerBody>
        <ToolArtifactList donePayload={donePayload} chatId={request?.chatId} />
        {!isOnlyFailure && actions}
        {streaming && !recovering && slots.renderStreamingActions?.(turn)}
      </div>
      {response?.needDraw && <TopicDivider />}
    </>
  )
})

/**
 * Required makes recoveryFailed mandatory here, since TurnView has already turned undefined into
 * false.
 */
interface AnswerBodyProps extends Required<Pick<TurnViewProps, 'turn' | 'recoveryFailed' | 'renderResult'>> {
  /** What can be done about a failure. */
  children: ReactNode
}

function AnswerBody({ turn, recoveryFailed, renderResult, children }: AnswerBodyProps) {
  const { streaming, recovering, cancelled, error, donePayload } = turn
  const { answer, processItems } = splitTurn(turn)
  // White space alone is no answer: renderResult isn't called, and the process view may go on
  // showing its thinking.
  const hasAnswer = answer.trim() !== ''
  // A cancellation or an error already explains the end, so a failed recovery counts only without
  // them. It also hides the closing progress line, even while streaming is still true.
  const isInterrupted = recoveryFailed && !cancelled && !error
  return (
    <>
      <SmoothFold folded={!streaming}>
        <NewLineProcessView
          collapseOnComplete
          processItems={processItems}
          tools={turn.tools}
          reasoning={turn.reasoning}
          elapsedMs={donePayload?.elapsedMs}
          streaming={streaming}
          recovering={recovering}
          recoveryFailed={isInterrupted}
          error={error?.message}
          cancelled={cancelled}
          showStreamingThinking={!hasAnswer}
          onOpenToolPreview={useContext(ToolPreviewOpener)}
        />
      </SmoothFold>
      {hasAnswer && renderResult(turn, answer)}
      {error && <FailureLine text={error.message}>{children}</FailureLine>}
      {cancelled && <p className={css.note}>已停止回答</p>}
      {streaming && hasAnswer && !isInterrupted && !error && !cancelled && <Thinking text="正在生成" />}
    </>
  )
}
