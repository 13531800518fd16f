/** What the composer must know of the files and pictures that go with the question. */
import { atom } from 'jotai'
import { buttonsInfo, chatUploadFilesAtom, draftPicturesAtom } from '../../conversation'
import { uploadState } from './sendGuard'

export const uploadStateAtom = atom((get) => {
  const { isUploading, hasFailed } = uploadState(get(chatUploadFilesAtom))
  const states = new Set(get(draftPicturesAtom).map(({ status }) => status))
  return {
    isUploading: isUploading || states.has('waiting') || states.has('uploading'),
    hasFailed: hasFailed || states.has('failed'),
  }
})

export const hasPicturesAtom = atom((get) => get(draftPicturesAtom).length > 0)

export const hasFilesAtom = atom((get) => get(hasPicturesAtom) || get(chatUploadFilesAtom).length > 0)

/** Files alone are a question for the reader. */
export const needsNoWordsAtom = atom((get) => get(buttonsInfo).buttonsName === 'help_read')
