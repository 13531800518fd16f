/*
 * Reduces a bare word or number, or an object's field, to one of two codes; an unknown word gives
 * undefined.
 */
import { asFields, firstText } from '../values'

const liked = ['1', 'like', 'liked', 'zan', 'up', 'conversation_chat_feedback_status_like']
const disliked = ['2', 'dislike', 'disliked', 'cai', 'down', 'conversation_chat_feedback_status_dislike']

/** 1 liked, 2 disliked. */
export function feedbackStatus(feedback: unknown): 1 | 2 | undefined {
  const fields = asFields(feedback)
  // The first field that isn't null or undefined decides, even if its word is unknown.
  const word = firstText(fields ? (fields.type ?? fields.status ?? fields.feedback) : feedback).toLowerCase()
  if (liked.includes(word)) return 1
  return disliked.includes(word) ? 2 : undefined
}
