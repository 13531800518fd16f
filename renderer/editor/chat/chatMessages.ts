/*
 * Builds a user's question and the messages that stand for an error or for something unreadable,
 * and gives messages their type. The classification looks only at the parts of a message, so new
 * questions and stored ones get their types by the same rules. The other helpers work on plain
 * values and keep no state: a title from Markdown, a duration as text, a test for picture
 * addresses.
 */
import type { Id } from '../../../shared/service/endpoint'
import type { ChatAttachment, EditorChatMessage, MessageType } from './EditorChatMessage'

export const COMPLETIONS_SOURCE = '/vedrix/article/v1/chat/completions'
export const UNTITLED = '未命名文章'

export const generateMessageId = (): string => `msg_${crypto.randomUUID()}`

interface QuestionParts {
  attachments?: ChatAttachment[]
  quote?: string
  instruction?: string
  articleImageUrl?: string
  /** When a question is asked again. */
  preserveRequestId?: string
}

export function createUserMessage(
  text: string,
  chatId: Id,
  { attachments, preserveRequestId, ...about }: QuestionParts = {},
): EditorChatMessage {
  // The message id is new each time, while the requestId stays the same if preserveRequestId is
  // handed in.
  return {
    id: generateMessageId(),
    role: 'user',
    type: classifyMessageType({ text, attachments, hasQuote: Boolean(about.quote) }),
    status: 'complete',
    timestamp: new Date(),
    content: { text, attachments },
    metadata: {
      ...about,
      chatId,
      sourceApi: COMPLETIONS_SOURCE,
      requestId: preserveRequestId ?? crypto.randomUUID(),
    },
  }
}

export function createErrorMessage(message: string, chatId: Id, code = 'UNKNOWN_ERROR'): EditorChatMessage {
  return {
    id: generateMessageId(),
    role: 'assistant',
    type: 'error',
    status: 'error',
    timestamp: new Date(),
    content: { text: '', error: { code, message } },
    metadata: { chatId },
  }
}

/** Stands for a message of a shape that can't be read or drawn. */
export const createBrokenMessage = (role: EditorChatMessage['role'], chatId: Id = ''): EditorChatMessage => ({
  ...createErrorMessage('这条消息无法显示', chatId),
  role,
})

interface MessageParts {
  text?: string
  attachments?: readonly ChatAttachment[]
  hasThinking?: boolean
  hasToolCall?: boolean
  hasQuote?: boolean
}

/**
 * The order of the checks decides: thinking wins over all else, then attachments, a quote, and
 * last a tool call. One image/png file with a text of only spaces is 'image', with words beside it
 * 'complex'; a single file without contentType is 'file'.
 */
export function classifyMessageType(parts: MessageParts): MessageType {
  const { text = '', attachments = [], hasThinking, hasToolCall, hasQuote } = parts
  if (hasThinking) return 'thinking_chain'
  const [first] = attachments
  if (first) {
    if (text.trim() || attachments.length > 1) return 'complex'
    return first.contentType?.startsWith('image/') ? 'image' : 'file'
  }
  if (hasQuote) return 'complex'
  return hasToolCall ? 'tool_call' : 'text'
}

/** Of a Markdown text: its first heading. */
export const extractArticleTitle = (text: string): string => /^#+(.*)$/m.exec(text)?.[1]?.trim() || UNTITLED

/** "1.2s", "2m 5s" */
export function formatDuration(milliseconds: number): string {
  if (milliseconds <= 0) return '0ms'
  if (milliseconds < 1_000) return `${Math.max(1, Math.round(milliseconds))}ms`
  const seconds = Math.floor(milliseconds / 1_000)
  // Tenths are cut off, not rounded, so 59990 ms gives 59.9s and can't turn into 60.0s.
  const tenths = Math.floor((milliseconds % 1_000) / 100)
  if (seconds < 60) return tenths > 0 ? `${seconds}.${tenths}s` : `${seconds}s`
  // Minutes are the largest unit: 125000 ms gives 2m 5s, 3600000 ms gives 60m.
  return seconds % 60 > 0 ? `${Math.floor(seconds / 60)}m ${seconds % 60}s` : `${seconds / 60}m`
}

const PICTURE_HOSTS = ['oss-cn-', 'cos.ap-', 'obs.', 'cdn.', 'img.', 'image.', 'static.', 'localhost', '127.0.0.1']

/** Whether an answer is nothing but the address of a picture that was drawn. */
export function isLikelyImageUrl(text: unknown): text is string {
  if (typeof text !== 'string' || !URL.canParse(text.trim())) return false
  const { protocol, hostname, pathname } = new URL(text.trim())
  if (!/^https?:$/.test(protocol) || !PICTURE_HOSTS.some((part) => hostname.includes(part))) return false
  // A query doesn't count, nor does upper case: /a.PNG?w=200 is tested as /a.png.
  const path = pathname.toLowerCase()
  if (path.endsWith('.svg')) return false
  return (
    /\.(jpe?g|png|gif|webp|bmp)$/.test(path) ||
    (/\/images\/|\/image_/.test(path) && !/[<>]|javascript:|data:/.test(path))
  )
}
