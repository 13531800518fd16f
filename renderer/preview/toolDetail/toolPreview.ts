/** What a tool call did, as it is opened beside a conversation. */

/** The command that a tool ran, and what came back. */
export interface ToolExecution {
  code: string
  language: string
  output: string
  error: string
}

/** The file that a tool read. */
export interface FileReadInfo {
  path: string
  lines: unknown
  content: string
  name: string
  ext: string
  mimeType: string
  bytes: unknown
  previewUrl: string
  downloadUrl: string
  storageKey: string
  isBinary: boolean
  binaryReason: string
  /** The tool's own record. */
  raw: Record<string, unknown>
  /** Shows the file as it looks; absent where it can't be shown. */
  openFile?: () => void
}

export type ToolPreviewKind =
  | 'document'
  | 'search'
  | 'browser'
  | 'terminal'
  | 'file'
  | 'memory'
  | 'plan'
  | 'media'
  | 'error'
  | 'json'
  | 'text'

/** A tool call as it opens beside the conversation. */
export interface ToolPreview {
  title: string
  statusText: string
  /** Markdown. */
  detail: string
  kind: ToolPreviewKind
  isError: boolean
  /** There is something worth reading. */
  canOpen: boolean
  execution?: ToolExecution
  fileRead?: FileReadInfo
}
