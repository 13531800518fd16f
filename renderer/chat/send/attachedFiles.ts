import { getDefaultStore } from 'jotai'
import { CHAT_TYPE } from '../../../shared/files'
import {
  chatUploadFilesAtom,
  codeFileAtom,
  contractUploadFilesAtom,
  contractUploadImgsAtom,
  docBotFileAtom,
  researchFileAtom,
} from '../../shell/atoms'
import type { ChatFileEntry } from '../records'

/** The composer's files for a question, which lie in a list of their own for some kinds of conversation. */
export function attachedFiles(type: CHAT_TYPE | null): ChatFileEntry[] {
  const { get } = getDefaultStore()
  const files = (list: typeof chatUploadFilesAtom): ChatFileEntry[] =>
    get(list).map((file) => ({ ...file, fileId: file.fileId ?? undefined }))
  if (type === CHAT_TYPE.Contract) {
    const documents = files(contractUploadFilesAtom)
    return documents.length > 0 ? documents : files(contractUploadImgsAtom)
  }
  if (type === CHAT_TYPE.Research) return files(researchFileAtom)
  if (type === CHAT_TYPE.DataAnalysis) return files(codeFileAtom)
  if (type === CHAT_TYPE.DocBot) return files(docBotFileAtom)
  return files(chatUploadFilesAtom)
}
