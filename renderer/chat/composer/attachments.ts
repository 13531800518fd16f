/** What the composer must know of the files and pictures that go with the question. */
import { atom } from 'jotai'
import { attachedFilesAtom, picturesOnWayAtom, uploadedNoramalPicFileAtom } from '../../uploads'
import { uploadState } from './sendGuard'

export const uploadStateAtom = atom((get) => {
  const state = uploadState(get(attachedFilesAtom))
  return { ...state, isUploading: state.isUploading || get(picturesOnWayAtom).length > 0 }
})

export const hasPicturesAtom = atom((get) => Boolean(get(uploadedNoramalPicFileAtom).fileUrl))

export const hasFilesAtom = atom(
  (get) => get(hasPicturesAtom) || get(picturesOnWayAtom).length > 0 || get(attachedFilesAtom).length > 0,
)
