/** What document, services and assistant of the writing editor tell each other. */
import type {
  ArticleRecord,
  ArticleToSave,
  AttachmentUploadResult,
  EditorApiResponse,
  SavedArticle,
  ServiceTime,
  VersionItem,
} from '../../shared/service/editor'

export type {
  ArticleRecord,
  ArticleToSave,
  AttachmentUploadResult,
  EditorApiResponse,
  SavedArticle,
  ServiceTime,
  VersionItem,
} from '../../shared/service/editor'

/** Which conversation the editor works for. */
export interface EditorBaseParam {
  chatId: string | number
  sid?: string
  ssoSessionId?: string
  /** "301" writing, "302" résumé. */
  sceneType?: string | number
  /** The first message of the résumé scene. */
  prompt?: string
}

/** What the document needs of the service's articles. Refusals resolve with their code, failed requests reject. */
export interface ArticleService {
  /** @param mayRepeat is asked before a call that got no answer is sent again. If it refuses, the user isn't told. */
  getArticle(of: { fileId: string }, mayRepeat?: () => Promise<boolean>): Promise<EditorApiResponse<ArticleRecord>>
  /** @param mayRepeat the same: another text may be there by then */
  saveArticle(article: ArticleToSave, mayRepeat?: () => Promise<boolean>): Promise<EditorApiResponse<SavedArticle>>
  /** Copies the stored article into the personal space. */
  uploadArticleToOss(of: { fileId: string }): Promise<EditorApiResponse>
}

export interface VersionService {
  /** Newest first. */
  getVersionHistory(fileId: string): Promise<EditorApiResponse<{ versions?: VersionItem[] }>>
  getArticleByVersion(fileId: string, version: number): Promise<EditorApiResponse<ArticleRecord>>
}

export interface UploadTarget {
  chatId: string | number
  uid: number
  abortSignal?: AbortSignal
  onProgress?: (percent: number) => void
}

/** What the document needs to take in files. */
export interface AttachmentService {
  uploadAttachment(file: File, to: UploadTarget): Promise<EditorApiResponse<AttachmentUploadResult>>
  uploadFromUrl(url: string, to: UploadTarget): Promise<EditorApiResponse<AttachmentUploadResult>>
}

/** The part of `EditorServices` that the document uses. */
export interface DocumentServices {
  apiFactory: { getArticleService(): ArticleService; getVersionService(): VersionService }
  attachmentApiService: AttachmentService
}

/** The mark of AI-made content in every exported file. */
export interface AIGC {
  Label: string
  ContentProducer: string
  ProduceID: string
  ReservedCode1: string
  ContentPropagator: string
  PropagateID: string
  ReservedCode2: string
}

export interface EditorTitle {
  value: string
  show?: boolean
  placeholder?: string
  disabled?: boolean
  className?: string
}

export interface EditorDesc {
  show?: boolean
  createdAt?: ServiceTime
  uploadTime?: ServiceTime
  className?: string
}

export type EditorAction = (action: string, payload?: unknown) => void | Promise<void>

/** One record an editor, shared by everything around it. Nothing of it is stored. */
export interface InstanceContext extends Partial<EditorBaseParam> {
  /** Empty: the document is of no file yet. */
  fileId?: string
  uid?: number
  services?: DocumentServices
  onAction?: EditorAction
  editorTitle?: EditorTitle
  editorDesc?: EditorDesc
  exportMetadata?: { AIGC?: AIGC }
  /** The version history lies over the document. */
  showsVersions?: boolean
}

/** How the assistant is reached from the document. Without one, its menus aren't drawn. */
export interface AIConfig {
  enabled: boolean
  enableShortcuts: boolean
  rewrite: {
    enabled: boolean
    onRequest?: (type: string, text: string) => unknown
    onOpenChat?: (text: string) => void
    onEnterImageGenerationMode?: (text: string) => void
    onError?: (message: string) => void
    processing?: boolean
    currentOperation?: string | null
  }
  prompts?: unknown
}
