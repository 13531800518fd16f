export interface DownloadRecord {
  id: string
  filename: string
  url: string
  savePath: string
  /** Times are milliseconds since the epoch. */
  startTime: number
  totalBytes: number
  receivedBytes: number
  state: 'progressing' | 'paused' | 'completed' | 'cancelled' | 'interrupted'
  mime: string
  finishTime?: number
  pausedTime?: number
  isUserCancelled?: boolean
  /** By the cancelling, or later by somebody else. */
  fileDeleted?: boolean
}
export interface DownloadResult {
  success: boolean
  message?: string
}

/** How it ended to save a task's file where the user wants it. */
export interface ArtifactSaveResult {
  status: 'success' | 'failed' | 'cancelled'
  /** Of the record, when a download ran to its end. */
  downloadId?: string
}

/** Active ones are "progressing" or "paused"; all others have ended, and the history keeps them. */
export interface DownloadRequests {
  'download:save-artifact': (artifact: { url: string; name: string }) => ArtifactSaveResult
  'download:list': () => DownloadRecord[]
  /** The newest first; all, or so many. */
  'download:history': (most?: number) => DownloadRecord[]
  /** Looks for the files of the whole history. A file that is gone or back is noted in its record. */
  'download:check-files': () => void
  'download:clear-history': () => DownloadResult
  'download:delete': (id: string) => DownloadResult
  'download:pause': (id: string) => DownloadResult
  'download:resume': (id: string) => DownloadResult
  'download:cancel': (id: string) => DownloadResult
  'download:open-folder': (id: string) => DownloadResult
  'download:open-file': (id: string) => DownloadResult
  'download:file-exists': (id: string) => boolean
  'download:copy-link': (text: string) => DownloadResult
  'download:hide-panel': () => void
  'download:panel-height': (listed: number) => void
  /** Outside sites may ask for it. */
  'notification:show': (notification: unknown) => void
}

/** To the pages that list downloads. */
export interface DownloadPushes {
  /** It began, went on, was paused or has ended. */
  'download:changed': (record: DownloadRecord) => void
  /** Records of the history went, or their files. */
  'download:history-changed': () => void
}
