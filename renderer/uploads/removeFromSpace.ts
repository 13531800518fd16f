import type { UploadFileRecord } from '../../shared/files'
import { changeFile, keyOf } from './attachedFiles'
import { endUpload } from './runningUploads'
import { cancelFile, deleteHistoryFile } from './uploadsApi'
import { dropFromUploadWindow } from './uploadWindow'
import { idsOf } from './useProcessing'

/** Deletes files of the personal space for good; uploads that still run end. */
export async function removeFromSpace(files: readonly UploadFileRecord[]): Promise<void> {
  const known = files.filter(({ fileId, linkId }) => fileId || linkId)
  if (known.length > 0) await deleteHistoryFile(idsOf(known))
  dropFromUploadWindow(files)
  for (const file of files) {
    const { fileUid, fileBusinessKey } = file
    endUpload(fileUid)
    changeFile(keyOf(file), () => undefined)
    if (fileBusinessKey) changeFile(fileBusinessKey, () => undefined)
    if (known.includes(file)) continue
    // it may just have arrived there
    cancelFile({ fileBusinessKey: fileUid }).catch((error: unknown) =>
      console.warn('The service may keep the removed file', error),
    )
  }
}
