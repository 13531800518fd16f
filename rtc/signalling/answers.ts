/** Answers of the server: which of them make sense. */
import type { SignalMethod, SignalRequests } from '../types/protocol'

/** The server's answer or refusal; "lost" when the connection broke before either came. */
export type Reply<Method extends SignalMethod> = { result: SignalRequests[Method]['result'] } | Refusal | 'lost'

export interface Refusal {
  error: string
  /** Given when no answer came in time: resolves when the server has done after all what it was asked. */
  doneLate?: Promise<void>
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object'
const isListOfRecords = (value: unknown) => value === undefined || (Array.isArray(value) && value.every(isRecord))
const hasDescription = (result: unknown) => isRecord(result) && typeof result.sdp === 'string'

/** What must stand in an answer before anything can come of it. */
const isUsable: Partial<Record<SignalMethod, (result: unknown) => boolean>> = {
  login(result) {
    const room = isRecord(result) ? result.room : undefined
    return isRecord(room) && isListOfRecords(room.participants) && isListOfRecords(room.streams)
  },
  publish: hasDescription,
  subscribe: hasDescription,
}

export function readReply(method: SignalMethod, message: object): { result: unknown } | Refusal {
  const { jsonrpc, result, error } = message as { jsonrpc?: string; result?: unknown; error?: { message?: string } }
  if (error) return { error: String(error.message ?? '') }
  const makesSense = jsonrpc === '2.0' && (isUsable[method]?.(result) ?? true)
  return makesSense ? { result } : { error: `the server's answer to ${method} makes no sense` }
}
