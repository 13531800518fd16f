import { atom, getDefaultStore } from 'jotai'
import type { ChatAnswerRecord } from '../../conversation'
import type { FeedbackType } from './reasons'

export interface RatedAnswer {
  answer: ChatAnswerRecord
  type: FeedbackType
  /** The button that was pressed. */
  anchor: HTMLElement
}

/** The answer that the feedback window asks about. */
export const ratedAnswerAtom = atom<RatedAnswer | null>(null)

export const handleFeedbackClick = (rated: RatedAnswer): void => getDefaultStore().set(ratedAnswerAtom, rated)
