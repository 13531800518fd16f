import type { ChatStreamEvent, ReferenceFile } from '../../../shared/service/editor'
import type { Id } from '../../../shared/service/endpoint'

export interface UnifiedAttachment {
  fileId?: string
  fileName?: string
  title?: string
  content?: string
  contentType?: string
  contentLength?: number
  url?: string
  createTime?: number | string
}

/** A message in one form, whether it was streamed or stored. */
export interface UnifiedMessage {
  id: string
  chatId: Id
  type: 'user' | 'assistant'
  content: string
  contentType: 'markdown' | 'text'
  /** In milliseconds. */
  timestamp: number
  status: 'pending' | 'streaming' | 'completed' | 'error'
  model?: string
  thinking?: string
  thinkingSteps?: string[]
  attachments?: UnifiedAttachment[]
  referenceFiles?: ReferenceFile[]
  error?: { code: string; message: string }
  metadata?: { seqId?: Id; replyId?: Id; feedbackStatus?: unknown; versions: number }
}

interface AnswerEvent {
  event: ChatStreamEvent['event']
  chatId: Id
  messageId: string
  data: ChatStreamEvent
}

/** Puts answers together from their events. */
export class StreamConverter {
  private readonly growing = new Map<string, UnifiedMessage>()

  processStreamEvent({ event, chatId, messageId, data }: AnswerEvent): UnifiedMessage {
    const message = convertEvent(event, data, this.growing.get(messageId) ?? beginMessage(messageId, chatId))
    if (event === 'error' || event === 'terminate') this.growing.delete(messageId)
    else this.growing.set(messageId, message)
    return message
  }

  clearMessageBuffer(messageId: string): void {
    this.growing.delete(messageId)
  }

  clearAllBuffers(): void {
    this.growing.clear()
  }
}

const beginMessage = (id: string, chatId: Id): UnifiedMessage => ({
  id,
  chatId,
  type: 'assistant',
  content: '',
  contentType: 'text',
  timestamp: Date.now(),
  status: 'pending',
  thinkingSteps: [],
})

function convertEvent(event: AnswerEvent['event'], data: ChatStreamEvent, message: UnifiedMessage): UnifiedMessage {
  const { thinking, content = '', modelName: model, createdAt, errorMsg, files = [], referenceFiles = [] } = data
  switch (event) {
    case 'thinking':
      return {
        ...message,
        status: 'streaming',
        thinking,
        thinkingSteps: [...(message.thinkingSteps ?? []), ...(thinking ? [thinking] : [])],
      }
    case 'message': {
      const timestamp = createdAt === undefined ? message.timestamp : new Date(createdAt).getTime()
      return { ...message, status: 'streaming', content: message.content + content, model, timestamp }
    }
    case 'message_end':
      return { ...message, status: 'streaming' }
    case 'error':
      return { ...message, status: 'error', content: '', error: { code: 'AI_ERROR', message: errorMsg || '未知错误' } }
    case 'terminate':
      return {
        ...message,
        status: 'completed',
        contentType: 'markdown',
        referenceFiles,
        attachments: files.map(({ fileId, title, content: text, contentType }) => ({
          fileId,
          fileName: title,
          title,
          content: text,
          contentType,
          contentLength: text?.length ?? 0,
          createTime: Date.now(),
        })),
      }
    default:
      return { ...message }
  }
}

interface StoredMessage {
  msgId: Id
  chatId: Id
  /** 1: a question. */
  msgType?: number
  content?: string
  contentType?: string
  /** In seconds. */
  createTime: number
  model?: string
  thinkPeriods?: { stage?: string; detail?: { reason?: string } }[]
  files?: UnifiedAttachment[]
  attachments?: UnifiedAttachment[]
  seqId?: Id
  replyId?: Id
  feedbackStatus?: unknown
  mutilVersions?: unknown[]
}

/** Reads stored conversations. */
export class HistoryConverter {
  /** The oldest first. */
  convertHistoryData({ historyList }: { historyList: readonly StoredMessage[] }): UnifiedMessage[] {
    return historyList.map(convertStored).toSorted((one, other) => one.timestamp - other.timestamp)
  }
}

function convertStored(stored: StoredMessage): UnifiedMessage {
  const { thinkPeriods, files = [], attachments = [], seqId, replyId, feedbackStatus, mutilVersions = [] } = stored
  const reasons = thinkPeriods?.flatMap(({ stage, detail }) => (stage === 'thinking' && detail?.reason) || [])
  const named = (file: UnifiedAttachment): UnifiedAttachment => ({ ...file, fileId: file.fileName })
  return {
    id: String(stored.msgId),
    chatId: stored.chatId,
    type: stored.msgType === 1 ? 'user' : 'assistant',
    content: stored.content ?? '',
    contentType: stored.contentType === 'text/markdown' ? 'markdown' : 'text',
    timestamp: stored.createTime * 1_000,
    status: 'completed',
    model: stored.model,
    thinking: reasons?.join('\n\n'),
    attachments: [...files.map((file) => ({ ...named(file), content: '' })), ...attachments.map(named)],
    metadata: { seqId, replyId, feedbackStatus, versions: mutilVersions.length },
  }
}

const [stream, history] = [new StreamConverter(), new HistoryConverter()]

/** One of each for the page: an answer may be followed from several places. */
export const MessageConverters = {
  getStreamConverter: () => stream,
  getHistoryConverter: () => history,
  processStreamEvent: (event: AnswerEvent) => stream.processStreamEvent(event),
  convertHistoryData: (data: { historyList: readonly StoredMessage[] }) => history.convertHistoryData(data),
}
