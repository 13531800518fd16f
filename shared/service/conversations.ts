import type { StoredFile } from './files'
import { endpoint, type Id } from './endpoint'

/** One conversation as the list endpoints return it. */
export interface ChatListItem {
  /** Sent back as `chatListId` when renaming and deleting, as `chatId` everywhere else. */
  id: number
  /** Lists show `title`, else `chatListName` (given by renaming), else `name`. */
  title?: string
  chatListName?: string
  name?: string
  /** "YYYY-MM-DD HH:MM:SS" */
  createTime: string
  updateTime?: string
  /** Only agent conversations have one. */
  botId?: Id
  botTitle?: string
  botAvatar?: string
  personalityId?: string
  agentName?: string
  /** 0 ordinary; 1 branded writing; 2 slides with a stored outline draft; 3 and 4 further special kinds. */
  specialType?: number
  /** 0: the conversation takes no more questions. */
  enable?: number
}

/** A stored question (without `sid`) or answer (with `sid`). */
export interface HistoryItem {
  id?: Id
  sid?: string
  reqId?: Id
  sameId?: Id
  sameReqId?: Id
  /** Every version of this question or answer. */
  brotherIds?: Id[]
  chatId?: Id
  message: string
  tts?: string
  ocrResult?: string
  protocolType?: number
  [field: string]: unknown
}

/** A stored message of an answer in the newer protocol. */
export interface StoredMessage {
  role: 'user' | 'assistant' | 'tool_calls' | 'tool_result' | 'tool'
  content?: unknown
  reasoning?: string
  reqId?: string
  message_id?: string
  request_id?: string
  createdAt?: string
  updatedAt?: string
  [field: string]: unknown
}

/** One topic of a conversation, oldest first. The first tree's id is the conversation's own. */
export interface DialogTreeItem {
  chatId: Id
  historyList?: HistoryItem[]
  businessType?: number
  /** Files bound to the topic without a question. */
  chatFileListNoReq?: StoredFile[]
  existChatImage?: boolean
  taskMemory?: Record<string, unknown>
  newChatType?: string
  /** Comma-separated; only on the first tree. */
  enabledPluginIds?: string
  /** `chatting`: the last answer is still being given. */
  newHistory?: { conversationId: Id; messages?: StoredMessage[]; chatting?: boolean }
  newHistoryList?: Record<string, unknown>[]
}

/** What a conversation was started with; any field may be missing. */
export interface QuickPromptInfo {
  chatId: Id
  buttonsName?: string
  type?: string
  funcType?: string
  prompt?: string
  [field: string]: unknown
}

/** History that led to a recommended agent: by the answer's sid or by the question's request id. */
type OriginQuery = { normalSid: string } | { normalReqId: string }

/** A question has no `reqId`. */
export interface OriginRecord {
  reqId?: Id
  message: string
  type?: string
  thumbUrl?: string
  createTime: string
}

export const conversations = {
  create: endpoint<{ body: { botId?: Id; showType?: '2' }; answer: ChatListItem }>(
    'POST',
    'zidezeze-laptop/u/chat-list/v1/create-chat-list',
  ),
  list: endpoint<{ body: { chatType: number }; answer: ChatListItem[] }>('POST', 'zidezeze/u/chat-list/v2/chat-list'),
  /** Conversations with agents and AI characters. */
  mixedList: endpoint<{ answer: ChatListItem[] }>('POST', 'zidezeze/u/chat-list/all-chat-list'),
  entry: endpoint<{ query: { chatId: Id }; answer: Pick<ChatListItem, 'title' | 'botTitle'> }>(
    'GET',
    'zidezeze-laptop/u/chat-list/getChatList',
  ),
  /** The service that answers in a conversation: the `code` of a writing prompt. */
  setServiceType: endpoint<{ body: { chatId: Id; serviceType: string } }>(
    'POST',
    'zidezeze/u/chat-list/v1/set-service-type',
  ),
  /** An empty answer means that the conversation is gone. */
  rename: endpoint<{
    body: { chatListId: Id; chatListName: string; autoRename?: boolean }
    answer: ChatListItem | undefined
  }>('POST', 'zidezeze-laptop/u/chat-list/v2/rename-chat-list'),
  renameFromPlugin: endpoint<{ body: { chatListId: Id; chatListName: string }; answer: ChatListItem | undefined }>(
    'POST',
    'zidezeze/u/chat-list/v1/rename-chat-list',
  ),
  /** Conversations with agents and AI characters. */
  remove: endpoint<{ body: { chatListId: Id } }>('POST', 'zidezeze/u/chat-list/v1/del-chat-list'),
  /** General conversations. */
  removeMany: endpoint<{ body: { chatListIds: Id[] } }>('POST', 'zidezeze/u/chat-list/v1/batch-delete-chat-list'),
  /** Begins a new topic in the same conversation. */
  restart: endpoint<{ body: { chatId: Id }; answer: { id: Id } | undefined }>(
    'POST',
    'zidezeze/u/chat/restart',
    'multipart',
  ),
  history: endpoint<{ path: { id: Id }; answer: DialogTreeItem[] }>('GET', 'zidezeze/u/chat_history/all/:id'),
  historyTree: endpoint<{ body: { type: number; id: Id }; answer: DialogTreeItem }>(
    'POST',
    'zidezeze/u/chat_history/tree',
    'form',
  ),
  brothers: endpoint<{ body: { sid: string }; answer: { respBrotherIds: Id[]; reqBrotherIds: Id[] } }>(
    'POST',
    'zidezeze/u/chat_history/brothers',
    'form',
  ),
  stop: endpoint<{ body: { fd: string; chatId: Id } }>('POST', 'zidezeze-chat/u/chat-process/stop', 'multipart'),
  saveStart: endpoint<{ body: QuickPromptInfo }>('POST', 'zidezeze/u/quick-prompt/save'),
  readStart: endpoint<{ query: { chatId: Id }; answer: QuickPromptInfo }>('GET', 'zidezeze/u/quick-prompt/query'),
  originHistory: endpoint<{ query: OriginQuery; answer: OriginRecord[] }>(
    'GET',
    'zidezeze/recommend_bot_chat/normal_history',
  ),
  originChat: endpoint<{ query: OriginQuery; answer: { rootChatId: Id } }>(
    'GET',
    'zidezeze/recommend_bot_chat/normal_chat',
  ),
  /** Resolves the share key. */
  shareAnswers: endpoint<{ body: { reqList: Id[] }; answer: { code: string } }>('POST', 'zidezeze/share/generate-url'),
  /** 1 to 50 rounds of one conversation, in display order. */
  shareRounds: endpoint<{ body: { chatId: number; reqList: string[] }; answer: { urlKey: string } }>(
    'POST',
    'zidezeze/share/conversation/generate-url',
  ),
}
