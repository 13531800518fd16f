/** The way of a request to the service and back, without the rest of the application: a page begins with it. */
import { type ApiEnvelope, BUSINESS_CODE } from '../../../shared/service/envelope'
import { parseWithoutNulls } from '../../../shared/nulls'
import { persistedLocale } from '../texts/locale'
import { CLIENT_ERROR, ClientError } from './clientError'
import { requestKey, type RequestParts } from './requestKey'

const TIME_LIMIT_MS = 300_000

export interface ServiceRequest extends RequestParts {
  headers?: Record<string, string>
  /** Milliseconds; Infinity for no limit. */
  timeLimit?: number
  /** The caller's own way to give up. Such a request isn't cancelled by a later identical one. */
  signal?: AbortSignal
  /** Where the whole application responds, the call counts as cancelled: without an answer nothing was done. */
  mustAnswer?: boolean
  /** Finding nobody signed in is one of the answers, and no news for the user. */
  mayBeSignedOut?: boolean
  /** An answer with `flag` false is a refusal, even with the code of success. */
  heedsFlag?: boolean
  /** It arrives even if the page is left meanwhile. For up to 60 KB. */
  keepalive?: boolean
}

export async function send(request: ServiceRequest, signal: AbortSignal): Promise<ApiEnvelope> {
  const { method, address, query, body, headers, timeLimit = TIME_LIMIT_MS, keepalive } = request
  const limits = timeLimit === Infinity ? [] : [AbortSignal.timeout(timeLimit)]
  const response = await fetch(query ? `${address}?${query}` : address, {
    method,
    body,
    keepalive,
    headers: { 'X-Requested-With': 'XMLHttpRequest', 'Lang-Code': persistedLocale, ...headers },
    signal: AbortSignal.any([signal, ...limits]),
  })
  if (response.status === 401) throw new ClientError(CLIENT_ERROR.notSignedIn, '尚未登录，请重新登录')
  if (!response.ok) throw new Error(`HTTP status ${response.status}`)
  const text = await response.text()
  try {
    const envelope: unknown = parseWithoutNulls(text)
    return envelope instanceof Object ? (envelope as ApiEnvelope) : ({} as ApiEnvelope)
  } catch {
    // no envelope: a refusal without a message
    return {} as ApiEnvelope
  }
}

const early = new Map<string, Promise<ApiEnvelope | undefined>>()

/** Only sends it: the answer waits for the same call, which is sure to come. */
export function sendEarly(request: ServiceRequest): void {
  const answer = send(request, new AbortController().signal)
  // any other answer than a good one is asked for again, by who can deal with it
  const goodOne = answer.then((envelope) => (envelope.code === BUSINESS_CODE.success ? envelope : undefined))
  early.set(
    requestKey(request),
    goodOne.catch(() => undefined),
  )
}

export const isSentEarly = (request: ServiceRequest): boolean => early.has(requestKey(request))

/** Waits for all that was sent early. Without any there is no good answer. */
export async function hasGoodEarlyAnswers(): Promise<boolean> {
  const answers = await Promise.all(early.values())
  return answers.length > 0 && answers.every((answer) => answer !== undefined)
}

/** What an early request brings, once. */
export function takeEarly(key: string): Promise<ApiEnvelope | undefined> | undefined {
  const answer = early.get(key)
  early.delete(key)
  return answer
}
