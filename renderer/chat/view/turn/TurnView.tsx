/*
 * Lays out one turn: the question, the process view, the answer's text, notices, produced files
 * and actions. The turn's flags decide which parts appear, and the caller's slots fill them.
 * splitTurn separates the final text from the process items, so the two are drawn in different
 * places. An error empties the process view, which is why a transport error gets its own alert
 * here.
 */
import { memo, type ReactNode } from 'react'
import { normalizeTurnAttachments } from '../../attachments'
import { collectDoneArtifacts } from '../../history'
import type { NewLineTurn } from '../../records'
import { splitTurn } from '../../turns'
import { NewLineProcessView } from '../process/NewLineProcessView'
import { AttachmentList } from './AttachmentList'
import { Question } from './Question'
import css from './turn.module.css'

/** What stands around the question and the answer of a turn. */
export interface TurnSlots {
  /** The answer's text, as far as it has come. */
  renderResult: (turn: NewLineTurn, answer: string) => ReactNode
  /**
   * Called once there is a response and the turn is neither streaming nor recovering.
   */
  renderActions?: (turn: NewLineTurn) => ReactNode
  /**
   * Called while the turn streams and isn't recovering, so it and renderActions are not shown
   * together.
   */
  renderStreamingActions?: (turn: NewLineTurn) => ReactNode
  /**
   * If this is missing, the question's plain message is shown.
   */
  renderRequestContent?: (turn: NewLineTurn) => ReactNode
  renderRequestSelection?: (turn: NewLineTurn) => ReactNode
  renderRequestActions?: (turn: NewLineTurn) => ReactNode
  /** After the last turn of a topic. */
  renderBoundary?: (turn: NewLineTurn) => ReactNode
}

interface TurnViewProps extends TurnSlots {
  turn: NewLineTurn
  /** The connection to the running answer can't be had again. */
  recoveryFailed?: boolean
}

/** A question, the way to its answer, and the answer. */
export const TurnView = memo(function TurnView({ turn, recoveryFailed = false, ...slots }: TurnViewProps) {
  const { request, response, streaming, recovering = false, cancelled, error, donePayload } = turn
  const { answer, processItems } = splitTurn(turn)
  // Blank text counts as no answer: renderResult isn't called, and the process view may go on
  // showing that it is thinking.
  const hasAnswer = answer.trim() !== ''
  // The failure matters only to a turn that still waits for its answer. With recoveryFailed set, a
  // streaming turn is interrupted, but one that is complete, cancelled or in error is not.
  const interrupted = recoveryFailed && (recovering || streaming) && !cancelled && !error
  // These files are drawn only when the turn has a request, because a copy of it carries them into
  // normalizeTurnAttachments.
  const artifacts = collectDoneArtifacts(donePayload)
  // The alert is left out when the answer already consists of the same message. The boundary
  // stands outside the answer's group and depends on needDraw alone, not on streaming.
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
      <div role="group" aria-label="回答" aria-busy={streaming} className={css.answer}>
        <NewLineProcessView
          collapseOnComplete
          processItems={processItems}
          tools={turn.tools}
          reasoning={turn.reasoning}
          elapsedMs={donePayload?.elapsedMs}
          streaming={streaming}
          recovering={recovering}
          recoveryFailed={interrupted}
          error={error?.message}
          cancelled={cancelled}
          showStreamingThinking={!hasAnswer}
        />
        {hasAnswer && slots.renderResult(turn, answer)}
        {error?.reason === 'transport_error' && error.message !== answer && (
          <p role="alert" className={css.failure}>
            {error.message}
          </p>
        )}
        {streaming && hasAnswer && !interrupted && !error && !cancelled && <p className={css.generating}>正在生成</p>}
        {artifacts.length > 0 && request && (
          <AttachmentList attachments={normalizeTurnAttachments({ ...request, artifacts })} />
        )}
        {response && !recovering && !streaming && slots.renderActions?.(turn)}
        {streaming && !recovering && slots.renderStreamingActions?.(turn)}
      </div>
      {response?.needDraw && slots.renderBoundary?.(turn)}
    </>
  )
})
