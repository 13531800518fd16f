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
  icon: string
  finishTime?: number
  pausedTime?: number
  isUserCancelled?: boolean
  fileDeleted?: boolean
}
export interface DownloadResult {
  success: boolean
  message?: string
}

/** How it ended to save a task's file where the user wants it. */
export interface ArtifactSaveResult {
  status: 'success' | 'failed' | 'cancelled'
}

export interface DownloadRequests {
  'download:save-artifact': (artifact: { url: string; name: string }) => ArtifactSaveResult
  'download:list': () => DownloadRecord[]
  'download:history': () => DownloadRecord[]
  'download:clear-history': () => DownloadResult
  'download:cancel': (id: string) => DownloadResult
  'download:open-folder': (id: string) => DownloadResult
  'download:open-file': (id: string) => DownloadResult
  'download:file-exists': (id: string) => boolean
  'download:copy-link': (text: string) => DownloadResult
  /** Outside sites may ask for it. */
  'notification:show': (notification: unknown) => void
}
