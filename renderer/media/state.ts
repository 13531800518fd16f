/*
 * Holds which view the dialog of films and books shows, as one value whose `type` tells what
 * `modalInfo` contains. It is written through jotai's default store, so code outside components
 * can open, exchange or close the dialog.
 */
import { getDefaultStore } from 'jotai'
import type { ChatAnswerRecord } from '../conversation'
import { conversationAtom } from '../conversationList'
import type { PictureBookModalInfo } from './books/bookInfo'

/** What the dialog of films and books shows. */
export type MultiModeModalInfo =
  | { type: 'multi_video'; modalInfo: ChatAnswerRecord }
  | { type: 'video-edit-modal'; modalInfo: ChatAnswerRecord }
  | { type: 'video-to-text-modal'; modalInfo: { answerObj: ChatAnswerRecord } }
  | { type: 'picture-book-modal'; modalInfo: PictureBookModalInfo }
  | { type: 'hidream_video'; modalInfo: { url: string } }

/** Null while the dialog is closed. */
export const multiModeModalInfo = conversationAtom<MultiModeModalInfo | null>(null)

/**
 * Replaces whatever is shown without asking; null closes the dialog.
 */
export const changeMultiModeModalInfo = (info: MultiModeModalInfo | null): void =>
  getDefaultStore().set(multiModeModalInfo, info)
