import type { UploadFileRecord } from '../../shared/files'
import { removeEverywhere } from './FileQueue'
import { idsOf } from './processing'
import { cancelFile, deleteHistoryFile } from './uploadsApi'
import { dropFromUploadWindow } from './uploadWindow'

/** Deletes files of the personal space for good; uploads that still run end. */
export async function removeFromSpace(files: readonly UploadFileRecord[]): Promise<void> {
  const known = files.filter(({ fileId, linkId }) => fileId || linkId)
  if (known.length > 0) await deleteHistoryFile(idsOf(known))
  dropFromUploadWindow(files)
  for (const file of files) {
    removeEverywhere(file)
    if (known.includes(file)) continue
    // it may just have arrived there
    cancelFile({ fileBusinessKey: file.fileUid }).catch((error: unknown) =>
      console.warn('The service may keep the removed file', error),
    )
  }
}
