/** Files on their way. They go on while another conversation is shown, and end when they are removed. */
import type { UploadFileRecord } from '../../shared/files'
import type { Id } from '../../shared/service/endpoint'
import { onConversationChange } from '../conversationList'
import { saveFileTaskMap } from './uploadsApi'
import type { UploadLimitOptions, UploadType } from './uploadTypes'
import { dropFromUploadWindow } from './uploadWindow'

export interface Upload {
  file: File
  type: UploadType
  /** As its list shows it. */
  record: UploadFileRecord
  limits?: UploadLimitOptions
  /** For branded writing. */
  isWriting?: boolean
  /** Known once the upload has begun. */
  chatId?: Id
  end: AbortController
}

export const runningUploads = new Map<string, Upload>()
/** They can be tried again as long as this page has their bytes. */
export const failedUploads = new Map<string, Upload>()

export function endUpload(fileUid: string): void {
  const upload = runningUploads.get(fileUid)
  upload?.end.abort('The file was removed')
  if (upload) dropFromUploadWindow([upload.record])
  saveFileTaskMap.get(fileUid)?.abort('The file was removed')
  runningUploads.delete(fileUid)
  failedUploads.delete(fileUid)
}

onConversationChange(({ newSession }) => {
  if (newSession) for (const fileUid of [...runningUploads.keys(), ...failedUploads.keys()]) endUpload(fileUid)
})
