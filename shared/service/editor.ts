/** Records of the writing editor's own service, which speaks another envelope than the rest. */

/** `code` 200 is success; any other value is a refusal, whose `message` tells why. */
export interface EditorApiResponse<Data = unknown> {
  timestamp?: number | string
  code: number
  message: string
  data?: Data | null
}

/** Times as the service writes them: a text or milliseconds. */
export type ServiceTime = string | number

/** An article as the service keeps it. The two ids mark its origin in exported files. */
export interface ArticleRecord {
  title?: string
  /** Markdown. */
  content?: string
  /** HTML. Absent or empty: the Markdown counts. */
  richContent?: string | null
  produceId?: string
  propagateId?: string
  createdAt?: ServiceTime
  uploadTime?: ServiceTime
  version?: number
}

export interface ArticleToSave {
  fileId: string
  title: string
  content: string
  richContent?: string
}

export type SavedArticle = Pick<ArticleRecord, 'produceId' | 'propagateId' | 'createdAt' | 'uploadTime'>

/** Version 1 created the document. */
export interface VersionItem {
  version: number
  isCurrent: boolean
  uploadTime: ServiceTime
  title: string
}

export interface AttachmentUploadResult {
  url?: string
  fileId?: string
  attachmentId?: string
  contentType?: string
  fileName?: string
  fileSize?: number
  parseStatus?: number
}
