/*
 * Holds which answer is being rated and which ratings were given while this hook has been mounted.
 * `open` sets the target, which makes `element` a dialog; its submission checks the ids, sends the
 * body and only then records the rating under the answer's sid. The caller has to render
 * `element`, or `open` shows nothing.
 */
import { useState, type ReactNode } from 'react'
import { submitNewLineConversationFeedback, type NewLineTurn } from '../../../conversation'
import { popups } from '../../../shell/popups'
import { desktopResponseHandle, trackDesktopEvent } from '../../../shell/statistics'
import { buildFeedbackBody, type FeedbackKind } from './buildFeedbackBody'
import { FeedbackDialog } from './FeedbackDialog'

export interface TurnFeedback {
  open: (turn: NewLineTurn, kind: FeedbackKind) => void
  /** The dialog. */
  element: ReactNode
  /** Ratings given here, by the answer's sid: 1 liked, 2 disliked. */
  statuses: ReadonlyMap<string, 1 | 2>
}

/** Asks why an answer is good or bad and sends it to the service. */
export function useTurnFeedbackModal(): TurnFeedback {
  const [target, setTarget] = useState<{ turn: NewLineTurn; kind: FeedbackKind } | null>(null)
  const [statuses, setStatuses] = useState<ReadonlyMap<string, 1 | 2>>(new Map())

  /** Resolves false when the dialog has to stay. */
  const submit = async (reason: string, feedback: string): Promise<boolean> => {
    if (!target) return true
    const { turn, kind } = target
    const [conversationId, messageId] = [Number(turn.chatId), turn.response?.sid ?? '']
    // A chat id such as 'new' becomes NaN and a turn without a response has the sid '', so neither
    // reaches the service.
    if (!Number.isSafeInteger(conversationId) || conversationId <= 0 || !messageId) {
      void popups.message.error('无法获取反馈归属，请刷新后重试')
      return false
    }
    try {
      await submitNewLineConversationFeedback(
        buildFeedbackBody({ conversationId, messageId, target: kind, reason, feedback }),
      )
    } catch {
      void popups.message.error('反馈提交失败，请重试')
      return false
    }
    const handle = desktopResponseHandle(conversationId, messageId)
    void trackDesktopEvent('GENERAL_CHAT_FEEDBACK_SUCCESS', { feedback_type: kind }, handle)
    // A copy is made because React compares by identity: changing the known map in place would
    // draw nothing anew. A second rating of the same answer replaces the first.
    setStatuses((known) => new Map(known).set(messageId, kind === 'like' ? 1 : 2))
    void popups.message.success('反馈已提交')
    return true
  }

  // The key gives another turn a fresh dialog, without what was typed for the one before.
  const element = target && (
    <FeedbackDialog key={target.turn.key} kind={target.kind} onSubmit={submit} onClosed={() => setTarget(null)} />
  )
  return { open: (turn, kind) => setTarget({ turn, kind }), element, statuses }
}
