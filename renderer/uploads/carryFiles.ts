import { getDefaultStore } from 'jotai'
import { FILE_STATUS, type UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { currentChatId } from '../conversationList'
import { attachStored } from './attachStored'
import { takeAttachments } from './attachedFiles'
import { chatUploads } from './ChatUploads'
import { endUpload, runningUploads } from './runningUploads'
import { deleteUploadFile } from './uploadsApi'

/** Takes the waiting files out of the open conversation. Call what is returned once another one is open: they go there. */
export function carryFiles(): () => void {
  const chatId = getDefaultStore().get(currentChatId)
  const { files } = takeAttachments()
  const onWay = files.flatMap(({ fileUid }) => runningUploads.get(fileUid) ?? [])
  // they begin anew: the service binds a file to its conversation when it arrives
  for (const { record } of onWay) endUpload(record.fileUid)
  const stored = files.filter(
    (file) => (file.uploadStatus ?? file.fileStatus) === FILE_STATUS.SUCCESS && (file.linkId || file.fileId),
  )
  return () => {
    for (const { type, file, isWriting } of onWay) chatUploads(type).receive([file], { isWriting })
    if (stored.length > 0) void moveStored(stored, chatId)
  }
}

async function moveStored(files: readonly UploadFileRecord[], former: Id): Promise<void> {
  if (!(await attachStored(files)) || !former) return
  const ids = files.map(({ linkId, fileId }) => (linkId ? { linkId } : { fileId: fileId ?? undefined }))
  await Promise.all(ids.map((id) => deleteUploadFile({ chatId: former, ...id }))).catch((error: unknown) =>
    console.warn('The former conversation keeps the files, too', error),
  )
}
