import { getDefaultStore } from 'jotai'
import { chatWithTaskMemoryAtom, firstText, historyFiles, type DialogTreeItem } from '../../conversation'
import { CHAT_TYPE, FILE_STATUS, type UploadFileRecord } from '../../../shared/files'
import {
  chatTypeAtom,
  chatUploadFilesAtom,
  chatUploadFilesOwnerAtom,
  docBotFileAtom,
  existChatImageAtom,
  fileSizeText,
  uploadsOf,
} from '../../uploads'

const { get, set } = getDefaultStore()

/** What the composer goes on with in a conversation that was loaded; its own new uploads stay. */
export function restoreFiles(chatId: string, trees: DialogTreeItem[]): void {
  const { files, businessType, taskMemory, existChatImage, isFreshTopic } = historyFiles(trees)
  set(chatWithTaskMemoryAtom, taskMemory ?? {})
  set(existChatImageAtom, existChatImage)

  const hasUploads = get(chatUploadFilesAtom).length > 0
  if (hasUploads && String(get(chatUploadFilesOwnerAtom)) === chatId) return
  const onWay = uploadsOf(chatId)
  if (onWay.length > 0) set(chatUploadFilesOwnerAtom, chatId)
  if (files.length > 0) {
    // the service's entries name a file; only uploads have the rest
    const restored = files.map((file) => ({
      fileStatus: FILE_STATUS.SUCCESS,
      ...file,
      fileSize: fileSizeText(firstText(file.fileSize)),
    })) as UploadFileRecord[]
    if (businessType === CHAT_TYPE.DocBot) set(docBotFileAtom, restored)
    if (businessType !== null) set(chatUploadFilesAtom, [...restored, ...onWay])
  } else if (!isFreshTopic || !hasUploads) {
    set(docBotFileAtom, [])
    set(chatUploadFilesAtom, onWay)
  }
  const type = businessType ?? null
  if (files.length > 0 || !isFreshTopic) set(chatTypeAtom, { initType: type, type })
}
