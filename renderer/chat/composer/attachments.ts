/** What the composer must know of the files and pictures that go with the question. */
import { atom } from 'jotai'
import { CHAT_TYPE } from '../../../shared/files'
import { chatTypeAtom, chatUploadFilesAtom, filesOfKind, uploadedNoramalPicFileAtom } from '../../uploads'
import { uploadState } from './sendGuard'

const generalTypes = new Set([
  CHAT_TYPE.MultiDocument,
  CHAT_TYPE.DEEP_REPORT,
  CHAT_TYPE.LongVideo,
  CHAT_TYPE.ExtraLink,
  CHAT_TYPE.LongAudio,
  CHAT_TYPE.OCR,
])
/** Of the files that the conversation's kind of attachment uses. */
export const uploadStateAtom = atom((get) => {
  const { type } = get(chatTypeAtom)
  if (type === null) return uploadState([])
  if (generalTypes.has(type)) return uploadState(get(chatUploadFilesAtom))
  return uploadState(filesOfKind(get, type) ?? [])
})

export const hasPicturesAtom = atom((get) => Boolean(get(uploadedNoramalPicFileAtom).fileUrl))

export const hasFilesAtom = atom((get) => get(hasPicturesAtom) || get(chatUploadFilesAtom).length > 0)
