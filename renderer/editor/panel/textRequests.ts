/*
 * Sends single texts to the chat service under one chat id and hands back its answer. Failures are
 * logged and become null, so callers need no catch.
 */
import type { Id } from '../../../shared/service/endpoint'
import type { EditorServices } from '../service/createVedrixServices'

/** Texts about a text, beside the conversation: null when there is none. */
export function createTextRequests(services: Pick<EditorServices, 'chatService'>, chatId: Id) {
  const ask = async (text: string, capabilities: string[]): Promise<string | null> => {
    try {
      // Without await, a rejection would get past the catch below.
      return await services.chatService.sendMessage(text, chatId, { capabilities })
    } catch (error) {
      console.error('The assistant gave no text', error)
      return null
    }
  }
  return {
    rewriteWithAI: (text: string) => ask(text, ['writing']),
    analyzeContent: (text: string) =>
      ask(`请分析以下内容的写作质量，并提供改进建议：\n\n${text}`, ['analysis', 'writing']),
  }
}
