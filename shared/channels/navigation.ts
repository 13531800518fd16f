import type { UploadFileRecord } from '../files'
import type { TabResult } from './tabs'

/** A conversation list item with what the desk needs to open it; handed to the desk page unchanged. */
export interface OpenNormalChatPayload {
  id: number | string
  botId?: number | string
  title?: string
  botTitle?: string
  reqId?: string
  uid?: string
  __originRoute?: 'history' | 'botcenter'
  [field: string]: unknown
}
export interface OpenPersonalityChatPayload {
  chatId?: number | string
  personalityId?: number | string
  __originRoute?: 'history' | 'botcenter'
}
/** A capability of the desk to open, with text for its input. */
export interface HandleOperationRequest {
  buttonsName?: string
  text?: string
  force?: boolean
  [field: string]: unknown
}
export interface NavigationResult extends TabResult {
  route?: string
  tabId?: number
  title?: string
  navigated?: boolean
  redirected?: boolean
}

export interface NavigationRequests {
  'navigate:address': (tabId: number, address: string) => NavigationResult
  'navigate:local': (route: string, request?: HandleOperationRequest) => NavigationResult
  /** Moves the tab of the calling page to a route of the page program. */
  'navigate:route': (route: string) => NavigationResult
  'open:conversation': (payload: OpenNormalChatPayload) => NavigationResult
  'open:character-chat': (payload: OpenPersonalityChatPayload) => NavigationResult
  'open:personal-space': () => NavigationResult
  'open:agent-center': () => NavigationResult
  'open:home': (mode: string) => NavigationResult
  /** Begins a conversation on the desk that waits for a question about the files. */
  'open:question-about-files': (files: readonly UploadFileRecord[], capability?: string) => NavigationResult
  /** The history panel tells which of its entries was chosen and what is searched for. */
  'history:select-item': (item: unknown) => void
  'history:search-term': (term: string) => void
}
export interface NavigationNotices {
  /** A page is mounted and has subscribed to its messages. */
  'page:ready': () => void
  'desk:ready': () => void
  'settings:ready': () => void
  /** A page has begun, renamed or deleted conversations, or got an answer in the one that is `asked`. */
  'conversations:changed': (deleted?: number[], asked?: string) => void
  'agent-chat:go-back': () => void
  'editor-conversation:resumed': () => void
  'history:open': () => void
  /** An open history panel loads its list again. */
  'history:list-changed': () => void
}
/** Requests that the host hands to the desk page. */
export interface NavigationPushes {
  'desk:open-conversation': (payload: OpenNormalChatPayload) => void
  'desk:open-character-chat': (payload: OpenPersonalityChatPayload) => void
  /** Query text that holds a `chatId`. */
  'desk:chat-id': (query: string) => void
  /** The query of a link to the desk. */
  'desk:follow-link': (query: string) => void
  'desk:open-personal-space': () => void
  'desk:open-home': () => void
  'desk:operation': (request: HandleOperationRequest) => void
  'desk:question': (question: HandleOperationRequest) => void
  /** A text for the composer of a new conversation, which the user sends. */
  'desk:prompt': (prompt: string) => void
  'desk:upload-files': (files: unknown) => void
  'desk:ask-about-files': (files: readonly UploadFileRecord[], capability?: string) => void
  'desk:conversations-changed': (deleted?: number[], asked?: string) => void
  'settings-panel:conversation-opened': () => void
}
