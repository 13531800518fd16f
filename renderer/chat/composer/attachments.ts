/** What the composer must know of the question before it is sent. */
import { atom } from 'jotai'
import {
  buttonsInfo,
  chatUploadFilesAtom,
  draftPicturesAtom,
  emptyChat,
  openDraftAtom,
  questionAtom,
} from '../../conversation'
import { refuseEmpty, refuseUploads } from '../refusals'

export const hasFilesAtom = atom((get) => get(draftPicturesAtom).length + get(chatUploadFilesAtom).length > 0)

/** There is something to send, as far as the draft knows. */
export const isReadyAtom = atom((get) => {
  for (const part of [questionAtom, chatUploadFilesAtom, draftPicturesAtom]) get<unknown>(part)
  // files alone are a question for the reader
  const rules = get(buttonsInfo).buttonsName === 'help_read' ? [refuseUploads] : [refuseUploads, refuseEmpty]
  return get(openDraftAtom).refusal(rules, emptyChat) === undefined
})
