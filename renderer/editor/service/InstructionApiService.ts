import type { Id } from '../../../shared/service/endpoint'
import { editor } from '../../../shared/service/editor'
import { BaseApiService } from './BaseApiService'

export class InstructionApiService extends BaseApiService {
  /** Asks for the text that introduces three rewrites; these bring the same `requestId`. */
  getCopyWritingInstruction(quote: string, chatId: Id, { requestId }: { requestId?: string } = {}) {
    return this.call(editor.rewriteInstruction, { query: { quote, chatId, requestId } })
  }

  recordResultSelect(messageId: Id, chatId: Id) {
    return this.call(editor.chooseRewrite, { body: { messageId, chatId } })
  }
}
