/*
 * Reads the composer's upload atoms and hands out shallow copies of the entries.
 */
import { getDefaultStore } from 'jotai'
import type { CHAT_TYPE } from '../../../shared/files'
import { chatUploadFilesAtom, filesOfKind } from '../../uploads'
import type { ChatFileEntry } from '../../conversation'

/** The composer's files for a question. */
export function attachedFiles(type: CHAT_TYPE | null): ChatFileEntry[] {
  const { get } = getDefaultStore()
  // An empty list for the kind stays empty; only null or undefined falls back.
  const files = filesOfKind(get, type) ?? get(chatUploadFilesAtom)
  return files.map((file) => ({ ...file, fileId: file.fileId ?? undefined }))
}
