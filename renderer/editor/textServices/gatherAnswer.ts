import type { ChatStreamEvent } from '../../../shared/service/editor'
import { isEndEvent, textOfEvent } from '../chat/streamEvents'
import { CONNECTION_LOST } from '../service/EditorApiError'

export interface AnswerHooks {
  /** All of the answer so far. */
  onProgress?: (text: string, event: ChatStreamEvent) => void
  onComplete?: (text: string) => void
  /** The call rejects with the same. */
  onError?: (error: Error) => void
}

/**
 * The text of an answer, once it is whole.
 * @param failure tells what didn't work when nothing else does
 */
export async function gatherAnswer(
  ask: (onEvent: (event: ChatStreamEvent) => void) => Promise<void>,
  { onProgress, onComplete, onError }: AnswerHooks,
  failure: string,
): Promise<string> {
  let text = ''
  let isWhole = false
  let refusal: string | undefined
  try {
    await ask((one) => {
      const { event, errorMsg } = one
      const content = textOfEvent(one)
      isWhole ||= isEndEvent(one)
      if (event === 'error') refusal = errorMsg || '未知错误'
      if (!content) return
      text += content
      onProgress?.(text, one)
    })
    if (refusal !== undefined) throw new Error(refusal)
    if (!isWhole) throw new Error(CONNECTION_LOST)
  } catch (error) {
    const told = error instanceof Error ? error : new Error(failure)
    onError?.(told)
    throw told
  }
  onComplete?.(text)
  return text
}
