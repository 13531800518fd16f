import { atom, getDefaultStore } from 'jotai'
import type { Id } from '../../shared/service/endpoint'
import type { CHAT_TYPE, UploadFileRecord } from '../../shared/files'
import { conversationAtom, keptAtom, onConversationChange } from '../conversationList'

const uploads = () => atom<UploadFileRecord[]>([])
const uploadsOfConversation = () => keptAtom<UploadFileRecord[]>([])

/** Attachments of the composer: documents and pictures to read text from. */
export const chatUploadFilesAtom = uploadsOfConversation()
/** Where a question takes a single document. */
export const chatUploadFilesAtomOne = uploadsOfConversation()
export const avUploadFilesAtom = uploads()
export const ocrUploadFilesAtom = uploads()
export const contractUploadFilesAtom = uploadsOfConversation()
export const contractUploadImgsAtom = uploadsOfConversation()
export const researchFileAtom = uploadsOfConversation()
/** Uploads of every kind without a list of its own. */
export const codeFileAtom = uploadsOfConversation()
export const docBotFileAtom = uploadsOfConversation()
/** Documents to be opened in the reader. */
export const readSpaceUploadAtom = uploads()
export const personalUploadFilesAtom = uploads()
/** The file that the conversation is about. */
export const fileId = conversationAtom<{ id: Id; name: string }>({ id: '', name: '' })
/** The kind of file conversation: the one it began with, and the current one. */
export const chatTypeAtom = keptAtom<{ initType: CHAT_TYPE | null; type: CHAT_TYPE | null }>({
  initType: null,
  type: null,
})
/** The dialog of earlier files. */
export const showModalAtom = atom(false)

onConversationChange(({ files = [], newSession }) => {
  const { set } = getDefaultStore()
  if (files.length > 0) set(codeFileAtom, [...files])
  if (!newSession) return
  set(personalUploadFilesAtom, [])
  set(readSpaceUploadAtom, [])
})
