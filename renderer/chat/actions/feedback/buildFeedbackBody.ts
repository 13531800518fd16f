/*
 * Turns a rating and its two texts into the body sent to the service: the kind becomes one of two
 * status words, and a reason of only blanks becomes an empty string.
 */
import type { NewLineFeedback } from '../../../../shared/service/answers'

export type FeedbackKind = 'like' | 'dislike'

interface Feedback {
  conversationId: number
  /** The answer's sid. */
  messageId: string
  target: FeedbackKind
  reason: string
  feedback: string
}

export const buildFeedbackBody = (given: Feedback): NewLineFeedback => ({
  operation: 'SET',
  status:
    given.target === 'like' ? 'CONVERSATION_CHAT_FEEDBACK_STATUS_LIKE' : 'CONVERSATION_CHAT_FEEDBACK_STATUS_DISLIKE',
  reason: given.reason.trim(),
  feedback: given.feedback.trim(),
  chatId: Number(given.conversationId),
  messageId: given.messageId,
})
