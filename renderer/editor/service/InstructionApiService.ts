import type { Id } from '../../../shared/service/endpoint'
import { editor } from '../../../shared/service/editor'
import { BaseApiService } from './BaseApiService'

/** What goes with three versions of a passage. Failures are told where these stand, or don't matter. */
export class InstructionApiService extends BaseApiService {
  protected override tell(): void {
    // by whoever called
  }

  /** Asks for the text that introduces three rewrites; these bring the same `requestId`. */
  getCopyWritingInstruction(
    quote: string,
    chatId: Id,
    { requestId, signal }: { requestId?: string; signal?: AbortSignal } = {},
  ) {
    return this.call(editor.rewriteInstruction, { query: { quote, chatId, requestId }, signal })
  }

  recordResultSelect(messageId: Id, chatId: Id) {
    return this.call(editor.chooseRewrite, { body: { messageId, chatId } })
  }
}
