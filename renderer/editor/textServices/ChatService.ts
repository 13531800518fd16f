import type { ChatStreamEvent } from '../../../shared/service/editor'
import type { Id } from '../../../shared/service/endpoint'
import type { ChatApiService } from '../chat/ChatApiService'
import type { UploadTarget } from '../records'
import type { AttachmentApiService } from '../service/AttachmentApiService'
import { type AnswerHooks, gatherAnswer } from './gatherAnswer'
import { MessageConverters, type UnifiedMessage } from './MessageConverters'

interface SessionMessage {
  id: string
  content: string
  /** In milliseconds. */
  timestamp: number
  type: 'user' | 'assistant'
}

export interface ChatSession {
  chatId: Id
  messages: SessionMessage[]
  isActive: boolean
}

interface StreamHooks extends Omit<AnswerHooks, 'onProgress'> {
  capabilities?: string[]
  onStream?: AnswerHooks['onProgress']
}

export interface MessageOptions extends StreamHooks {
  quote?: string
  instruction?: string
  fullText?: string
  onUnifiedMessage?: (message: UnifiedMessage) => void
}

export interface RewriteRequestOptions extends StreamHooks {
  onThinking?: (text: string) => void
}

const PICTURE_LIMIT = 10 * 1024 ** 2
const PICTURES = ['image/jpeg', 'image/png', 'image/gif', 'image/webp']

/** Asks the assistant for a text, and remembers what was said. */
export class ChatService {
  private readonly sessions = new Map<Id, ChatSession>()

  constructor(
    private readonly chat: ChatApiService,
    private readonly attachments: AttachmentApiService,
  ) {}

  async sendMessage(content: string, chatId: Id, options: MessageOptions = {}): Promise<string> {
    const {
      capabilities = ['deep_think'],
      quote,
      instruction,
      fullText,
      onUnifiedMessage,
      onStream,
      ...hooks
    } = options
    const isRewrite = (quote && !instruction) || instruction === '全局润色'
    const about = { capabilities, quote, instruction, fullText, modelSequence: isRewrite ? 1 : undefined }
    let answerId: string | undefined
    this.addMessageToSession(chatId, { id: `user_${Date.now()}`, content, timestamp: Date.now(), type: 'user' })
    const convert = (event: ChatStreamEvent): void => {
      if (event.messageId === undefined) return
      const messageId = String(event.messageId)
      answerId ??= messageId
      onUnifiedMessage?.(MessageConverters.processStreamEvent({ event: event.event, chatId, messageId, data: event }))
    }
    const ask = (onEvent: (event: ChatStreamEvent) => void): Promise<void> =>
      this.chat.sendSimpleMessage(content, chatId, {
        ...about,
        onEvent: (event) => {
          convert(event)
          onEvent(event)
        },
      })
    const text = await gatherAnswer(ask, { ...hooks, onProgress: onStream }, '发送消息失败')
    if (answerId && text)
      this.addMessageToSession(chatId, { id: answerId, content: text, timestamp: Date.now(), type: 'assistant' })
    return text
  }

  sendRewriteRequest(
    instruction: string,
    quote: string,
    chatId: Id,
    { capabilities, onThinking, onStream, ...hooks }: RewriteRequestOptions = {},
  ): Promise<string> {
    const passage = { content: `请按照指令处理选中文本：${instruction}`, instruction, quote, fullText: quote, chatId }
    const ask = (onEvent: (event: ChatStreamEvent) => void): Promise<void> =>
      this.chat.sendRewriteRequest(passage, {
        ...(capabilities && { capabilities }),
        onEvent: (event) => {
          if (event.event === 'thinking' && event.thinking) onThinking?.(event.thinking)
          onEvent(event)
        },
      })
    return gatherAnswer(ask, { ...hooks, onProgress: onStream }, '重写请求失败')
  }

  /** Pictures alone. */
  uploadAttachment(file: File, { uid = 0, ...to }: Omit<UploadTarget, 'uid'> & { uid?: number }) {
    return this.attachments.uploadImage(file, { ...to, uid, maxSize: PICTURE_LIMIT, allowedTypes: PICTURES })
  }

  getChatHistory(chatId: Id) {
    return this.chat.getChatHistory(chatId)
  }

  createChatSession(chatId: Id): ChatSession {
    const session: ChatSession = { chatId, messages: [], isActive: true }
    this.sessions.set(chatId, session)
    return session
  }

  getChatSession(chatId: Id): ChatSession | undefined {
    return this.sessions.get(chatId)
  }

  closeChatSession(chatId: Id): void {
    const session = this.sessions.get(chatId)
    if (session) session.isActive = false
    this.sessions.delete(chatId)
  }

  addMessageToSession(chatId: Id, message: SessionMessage): void {
    const session = this.sessions.get(chatId) ?? this.createChatSession(chatId)
    session.messages.push(message)
  }

  getActiveSessions(): ChatSession[] {
    return [...this.sessions.values()].filter(({ isActive }) => isActive)
  }
}
