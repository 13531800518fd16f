/** The window that lists files on their way to the service, whichever page sends them. */
import type { UploadFileRecord } from '../files'
import type { NavigationResult } from './navigation'

export interface UploadRequests {
  /** The newest first. */
  'uploads:list': () => UploadFileRecord[]
  /** Leads to the desk, with a question begun about the file. */
  'uploads:ask': (file: UploadFileRecord) => NavigationResult
}
export interface UploadNotices {
  'uploads:changed': (file: UploadFileRecord) => void
  /** Deleted, or given up. */
  'uploads:removed': (files: UploadFileRecord[]) => void
  /** The newest files of the space, newest first, after several were deleted there. */
  'uploads:replaced': (files: UploadFileRecord[]) => void
  'uploads:show-panel': () => void
  'uploads:hide-panel': () => void
}
export interface UploadPushes {
  'uploads:list-changed': (files: UploadFileRecord[]) => void
}
