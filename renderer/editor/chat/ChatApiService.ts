import type { Id } from '../../../shared/service/endpoint'
import { type ChatCompletionRequest, type ChatStreamEvent, editor } from '../../../shared/service/editor'
import { BaseApiService } from '../service/BaseApiService'
import { toEditorApiError } from '../service/EditorApiError'
import { AnswerStream, type AnswerListeners } from './AnswerStream'
import { createErrorMessage } from './chatMessages'
import { convertHistoryToMessages } from './convertHistoryToMessages'
import type { EditorChatMessage } from './EditorChatMessage'

export interface SendOptions extends AnswerListeners {
  /** The list so far, with the question and the placeholder for its answer at its end. */
  currentMessages: readonly EditorChatMessage[]
  abortSignal?: AbortSignal
}

export interface RewriteOptions {
  /** The same for all requests of one rewrite. */
  requestId?: string
  capabilities?: string[]
  attachments?: ChatCompletionRequest['attachments']
  modelSequence?: number
  onEvent: (event: ChatStreamEvent) => void
  abortSignal?: AbortSignal
}

export interface SimpleOptions extends Pick<
  ChatCompletionRequest,
  'quote' | 'fullText' | 'instruction' | 'capabilities' | 'attachments' | 'modelSequence'
> {
  onEvent: (event: ChatStreamEvent) => void
  abortSignal?: AbortSignal
}

/** The assistant beside the document. Nothing here rejects but `sendChatMessage`: failures become messages. */
export class ChatApiService extends BaseApiService {
  /** Asks a question; answer, article and failures reach the listeners. False: it failed. */
  async sendMessage(
    request: ChatCompletionRequest,
    { currentMessages, abortSignal, ...listeners }: SendOptions,
  ): Promise<boolean> {
    const answer = new AnswerStream(request.chatId, currentMessages, listeners)
    try {
      await this.sendChatMessage(request, (event) => answer.take(event), abortSignal)
    } catch (error) {
      const { code, notice: message } = toEditorApiError(error)
      return answer.end({ code: String(code), message })
    }
    if (!abortSignal?.aborted) return answer.end()
    answer.abort()
    return true
  }

  /** Hands over the events as they come. Resolves when the answer is over or was stopped, rejects when it breaks. */
  sendChatMessage(
    request: ChatCompletionRequest,
    onEvent: (event: ChatStreamEvent) => void,
    abortSignal?: AbortSignal,
  ): Promise<void> {
    return this.stream(editor.completions, request, onEvent, abortSignal)
  }

  /** Asks without a conversation around it. */
  sendSimpleMessage(content: string, chatId: Id, { onEvent, abortSignal, ...about }: SimpleOptions): Promise<void> {
    const { quote = '', fullText = '', instruction = '', capabilities = [], attachments = [], modelSequence } = about
    const request = { content, chatId, quote, fullText, capabilities, instruction, uid: 0, attachments }
    return this.sendChatMessage({ ...request, ...(modelSequence && { modelSequence }) }, onEvent, abortSignal)
  }

  /** One of several versions of a passage, each by another model. */
  sendRewriteRequest(
    passage: Pick<ChatCompletionRequest, 'content' | 'instruction' | 'quote' | 'fullText' | 'chatId'>,
    { onEvent, abortSignal, ...options }: RewriteOptions,
  ): Promise<void> {
    const request = { uid: 0, capabilities: ['deep_think'], attachments: [], ...passage, ...options }
    return this.sendChatMessage(request, onEvent, abortSignal)
  }

  /** A failure is the only message of its list. */
  async getChatHistory(chatId: Id): Promise<{ success: boolean; messages: EditorChatMessage[]; chatName?: string }> {
    try {
      const answer = await this.call(editor.history, { query: { chatId } })
      if (!answer.data) throw new Error('获取聊天历史数据为空')
      return { success: true, messages: convertHistoryToMessages(answer), chatName: answer.data.chatName }
    } catch (error) {
      const text = error instanceof Error ? error.message : '获取历史失败'
      return { success: false, messages: [createErrorMessage(text, chatId, 'GET_HISTORY_ERROR')] }
    }
  }
}
