/*
 * Sends one cancel request for the answer that requestId names, and resolves only when both the
 * HTTP status and the code in the body report success; a timeout, a redirect or a network failure
 * rejects as well.
 */
import { answerStreams } from '../../../shared/service/answerStreams'
import { parseWithoutNulls } from '../../../shared/nulls'
import { asFields } from '../values'
import { StreamHttpError } from './reconnectState'

const TIME_LIMIT_MS = 15_000

export interface CancelRequest {
  baseUrl: string
  headers: Record<string, string>
  requestId: string
  fetch: typeof fetch
}

/** Asks the service to end an answer; rejects when it doesn't. */
export async function requestCancel({ baseUrl, headers, requestId, fetch }: CancelRequest): Promise<void> {
  const response = await fetch(`${baseUrl}/${answerStreams.cancel.path}`, {
    method: answerStreams.cancel.method,
    headers: { ...headers, 'Content-Type': 'application/json' },
    body: JSON.stringify({ requestId }),
    redirect: 'error',
    signal: AbortSignal.timeout(TIME_LIMIT_MS),
  })
  if (!response.ok) {
    await response.body?.cancel()
    throw new StreamHttpError(response.status)
  }
  const text = await response.text()
  // A body without a code counts as success. The comparison below is strict, so a code sent as the
  // text "0" is a refusal.
  const { code = 0 } = asFields(text && parseWithoutNulls(text)) ?? {}
  if (code !== 0) throw new Error('停止失败，请重试')
}
