/*
 * Turns the ticks of a feedback form into the fields of an AnswerFeedback, all but sid and chatId.
 * The reasons come either from built-in texts, chosen by the answer's type, or from the service,
 * and buildFeedback reads both through the same Reason shape and the set of ticked places.
 */
import { type ChatAnswerRecord, conversationTexts as texts } from '../../conversation'
import type { AnswerFeedback, FeedbackReason } from '../../../shared/service/answers'
import type { Id } from '../../../shared/service/endpoint'

export type FeedbackType = 'zan' | 'cai'

const FEEDBACK_IMAGE_ANSWER_TYPES: readonly unknown[] = [
  'video',
  'multi_video',
  'multi_image_url',
  'multi_video_edited',
  'image',
]

/** What can be ticked. Reasons of the service have an id. */
export interface Reason {
  id?: Id
  text: string
}

export const textsFor = ({ type }: ChatAnswerRecord, kind: FeedbackType) =>
  (FEEDBACK_IMAGE_ANSWER_TYPES.includes(type) ? texts.feedbackTextForImg : texts.feedbackText)[kind]

export const fromService = (reasons: readonly FeedbackReason[]): Reason[] =>
  reasons.map(({ id, questionOptionCn }) => ({ id, text: questionOptionCn }))

interface Submission {
  type: FeedbackType
  reasons: readonly Reason[]
  /** Places in the list. */
  ticked: ReadonlySet<number>
  remark: string
}

/** The form of a judgement. A like names its reasons by their places, from 1. */
export function buildFeedback({ type, reasons, ticked, remark }: Submission): Omit<AnswerFeedback, 'sid' | 'chatId'> {
  // Walks the list and not the set, so places come out in list order whatever was ticked first,
  // and a place beyond the list drops out. A like with places 2 and 0 ticked gives "1,3".
  const places = reasons.map((_, place) => place).filter((place) => ticked.has(place))
  if (type === 'zan') return { status: 1, remark, reason: places.map((place) => place + 1).join(',') }
  // A dislike sends texts; ids can be fewer, since a reason without an id adds none.
  const chosen = places.flatMap((place) => reasons[place] ?? [])
  return {
    status: 2,
    remark,
    ids: chosen.flatMap(({ id }) => id ?? []),
    reason: chosen.map(({ text }) => text).join(','),
  }
}
