/** What the composer must know of the files and pictures that go with the question. */
import { atom } from 'jotai'
import { CHAT_TYPE } from '../../shared/files'
import {
  chatTypeAtom,
  chatUploadFilesAtom,
  codeFileAtom,
  contractUploadFilesAtom,
  contractUploadImgsAtom,
  docBotFileAtom,
  researchFileAtom,
  uploadedNoramalPicFileAtom,
} from '../shell/atoms'
import { uploadState } from './sendGuard'

/**
 * These kinds share one list, chatUploadFilesAtom.
 */
const generalTypes = new Set([
  CHAT_TYPE.MultiDocument,
  CHAT_TYPE.DEEP_REPORT,
  CHAT_TYPE.LongVideo,
  CHAT_TYPE.ExtraLink,
  CHAT_TYPE.LongAudio,
  CHAT_TYPE.OCR,
])
/**
 * Kinds with a single list of their own. Contracts are in neither collection, since they have two
 * lists.
 */
const listsOfTypes = new Map([
  [CHAT_TYPE.Research, researchFileAtom],
  [CHAT_TYPE.DataAnalysis, codeFileAtom],
  [CHAT_TYPE.DocBot, docBotFileAtom],
])

/** Of the files that the conversation's kind of attachment uses. */
export const uploadStateAtom = atom((get) => {
  const { type } = get(chatTypeAtom)
  if (type === null) return uploadState([])
  if (generalTypes.has(type)) return uploadState(get(chatUploadFilesAtom))
  if (type === CHAT_TYPE.Contract) {
    // Documents go before pictures: with one document and two pictures, only the document decides
    // the state.
    const documents = get(contractUploadFilesAtom)
    return uploadState(documents.length > 0 ? documents : get(contractUploadImgsAtom))
  }
  const list = listsOfTypes.get(type)
  // A kind without a known list counts as one without files.
  return uploadState(list ? get(list) : [])
})

/**
 * A picture counts only once it has a fileUrl.
 */
export const hasPicturesAtom = atom((get) => Boolean(get(uploadedNoramalPicFileAtom).fileUrl))

/**
 * Looks at the picture and the shared list whatever the kind is; the separate lists for contracts,
 * research, data analysis and DocBot don't count here.
 */
export const hasFilesAtom = atom((get) => get(hasPicturesAtom) || get(chatUploadFilesAtom).length > 0)
