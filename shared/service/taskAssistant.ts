import type { StoredMessage } from './conversations'
import { endpoint, type Id } from './endpoint'

/** A skill or a connector that a task shall use. */
export interface SkillSelection {
  /** Its key. */
  name: string
  displayname?: string
  type?: 'skill' | 'mcp' | ''
  icon?: string
}

/** A file that goes with a task: stored by the task assistant under a key, or found at an address. */
export interface TaskAttachment {
  storageKey?: string
  url?: string
  attachmentUrl?: string
  downloadUrl?: string
  filename: string
  mimeType: string
  fileType: string
}

export interface TaskQuestion {
  /** A number when the conversation's id is one. */
  chatId: Id
  text: string
  attachments: TaskAttachment[]
  skillSelections?: SkillSelection[]
  clientType: string
}

/** A file that a task has made. Some of its fields come under other names, too. */
export interface TaskArtifactRecord {
  fileId?: Id
  storageKey?: string
  /** Where it lies in the task's own machine. */
  sandboxPath?: string
  filename?: string
  bytes?: number
  contentType?: string
  /** A main result, not a by-product. */
  isPrimary?: boolean
  thumbnailUrl?: string
  toolCallId?: string
  toolName?: string
  [field: string]: unknown
}

/** The work-mode conversation as stored. `chatting`: its task is still running. */
export interface TaskHistorySnapshot {
  messages?: StoredMessage[]
  artifacts?: TaskArtifactRecord[]
  toolArtifacts?: TaskArtifactRecord[]
  chatting?: boolean
}

export interface TaskCase {
  id: Id
  question: string
  /** An address whose query may hold the question as `query`. */
  deeplink?: string
  attachmentUrl?: string
  attachmentName?: string
}

export interface TaskCategoryRecord {
  id: Id
  categoryName: string
  /** May be empty. */
  imageUrl: string
  cases?: TaskCase[]
}

export interface TaskCapability {
  /** "mcp": a connector. */
  kind: 'skill' | 'mcp'
  key: string
  title: string
  description: string
  icon: string
}

const path = (name: string) => `dirudaredi-general-chat/u/task-assistant/${name}`

export const taskAssistant = {
  /** Answers as server-sent events: JSON with `type` and `data`, and each has an id. */
  start: endpoint<{ body: TaskQuestion }>('POST', path('sse/chat')),
  /** The running task's events from the first one; ends at once when none runs. */
  reconnect: endpoint<{ query: { chatId: Id } }>('GET', path('sse/chat/reconnect')),
  messages: endpoint<{ query: { chatId: Id }; answer: TaskHistorySnapshot }>('GET', path('conversation/messages')),
  cancel: endpoint<{ body: { chatId: Id } }>('POST', path('conversation/cancel')),
  capabilities: endpoint<{ answer: TaskCapability[] }>('GET', path('capabilities')),
  /** Suggestions for the first task. */
  categories: endpoint<{ answer: TaskCategoryRecord[] }>('GET', 'zidezeze/agent_menu/categories'),
}

/** The envelope of `taskFiles`: only with `flag` true and `code` 0 there is an answer. */
export interface TaskEnvelope<Data = unknown> {
  flag: boolean
  code: number
  desc?: string
  data?: Data
}

export const taskFiles = {
  /** `uploadUrl` takes the file by PUT, once. */
  uploadAddress: endpoint<{
    body: { chatId: number; filename: string; mimeType: string }
    answer: { uploadUrl: string; storageKey: string }
  }>('POST', path('attachment/upload-url')),
  presign: endpoint<{
    body: { chatId: number; storageKeys: string[] }
    answer: { urls?: { storageKey: string; previewUrl: string; downloadUrl: string }[] }
  }>('POST', path('artifacts/presign')),
}
