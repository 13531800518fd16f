import { getDefaultStore } from 'jotai'
import { FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import { currentChatId, useBotStore } from '../conversationList'
import { isCancelled } from '../shell/api'
import { attachedFilesAtom, changeFile, keyOf } from './attachedFiles'
import { endUpload } from './runningUploads'
import { chatTypeAtom } from './state'
import { cancelFile, deleteUploadFile } from './uploadsApi'
import { dropFromUploadWindow } from './uploadWindow'

const { get, set } = getDefaultStore()

/** Agents that talk about files alone. */
const fileChannels = new Set(['contract', 'research', 'docBot', 'dataAnalysis'])

/** Takes a file out of the next question, at once. @param isAsked the conversation has questions already */
export function removeAttachment(file: UploadFileRecord, isAsked: boolean): void {
  endUpload(file.fileUid)
  changeFile(keyOf(file), () => undefined)
  if (file.fileUid) dropFromUploadWindow([file])
  forget(file)?.catch((error: unknown) => {
    if (!isCancelled(error)) console.warn('The service keeps the removed file', error)
  })
  if (get(attachedFilesAtom).length > 0) return
  const isKept = isAsked || fileChannels.has(useBotStore.getState().botDetailInfo?.channel ?? '')
  set(chatTypeAtom, ({ initType }) => (isKept ? { initType, type: initType } : { initType: null, type: null }))
}

/** The next question goes without files; uploads that still run end. */
export function clearUploads(): void {
  for (const file of get(attachedFilesAtom)) {
    endUpload(file.fileUid)
    changeFile(keyOf(file), () => undefined)
  }
  set(chatTypeAtom, { initType: null, type: null })
}

/** The service forgets what it has got of the file. */
function forget({ linkId, fileId, fileUid, uuid, fileBusinessKey, ...file }: UploadFileRecord) {
  const status = file.uploadStatus ?? file.fileStatus
  const chatId = get(currentChatId)
  const id = linkId ? { linkId } : fileId ? { fileId } : undefined
  if (status === FILE_STATUS.SUCCESS) return id && deleteUploadFile({ chatId, ...id })
  if (status !== FILE_STATUS.UPLOAD) return undefined
  return cancelFile({ chatId, ...(id ?? { fileBusinessKey: uuid || fileBusinessKey || fileUid }) })
}
