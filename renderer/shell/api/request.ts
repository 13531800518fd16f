import { type ApiEnvelope, BUSINESS_CODE } from '../../../shared/service/envelope'
import { runEffect } from './applicationEffects'
import { tellSignInEnded } from './signInEnded'
import { CLIENT_ERROR, ClientError, RequestCancelled } from './clientError'
import { judgeEnvelope } from './envelopeRules'
import { localeConfig } from '../texts'
import { persistedLocale } from '../texts/locale'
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
  /** It arrives even if the page is left meanwhile. For up to 60 KB. */
  keepalive?: boolean
  /** Only sends it: the answer waits for the same call, which is sure to come. */
  isEarly?: boolean
}

/** The newest request under each key. */
const pending = new Map<string, AbortController>()
const early = new Map<string, Promise<ApiEnvelope | undefined>>()

/** What an early request has brought. Any other answer than a good one is asked for again, by who can deal with it. */
async function takeEarly(key: string): Promise<ApiEnvelope | undefined> {
  const answer = early.get(key)
  early.delete(key)
  const envelope = await answer
  return envelope?.code === BUSINESS_CODE.success ? envelope : undefined
}

async function send(request: ServiceRequest, signal: AbortSignal): Promise<ApiEnvelope> {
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
    const envelope: unknown = JSON.parse(text)
    return envelope instanceof Object ? (envelope as ApiEnvelope) : ({} as ApiEnvelope)
  } catch {
    // no envelope: a refusal without a message
    return {} as ApiEnvelope
  }
}

/**
 * Asks the service and resolves the payload. A newer identical request cancels an older one.
 * Where the whole application responds (account deleted or suspended) it resolves nothing; see `mustAnswer`.
 */
export async function request(parts: ServiceRequest): Promise<unknown> {
  const key = requestKey(parts)
  if (parts.isEarly) {
    early.set(
      key,
      send(parts, new AbortController().signal).catch(() => undefined),
    )
    return undefined
  }
  // the key may hold a password, so the reason doesn't name it
  pending.get(key)?.abort('A newer identical request took its place')
  const own = new AbortController()
  pending.set(key, own)
  const signal = parts.signal ?? own.signal

  let envelope: ApiEnvelope
  try {
    envelope = (early.has(key) ? await takeEarly(key) : undefined) ?? (await send(parts, signal))
  } catch (error) {
    if (signal.aborted) throw new RequestCancelled(String(signal.reason))
    if (error instanceof ClientError) {
      if (!parts.mayBeSignedOut) await tellSignInEnded()
      throw error
    }
    throw new ClientError(CLIENT_ERROR.transport, localeConfig[persistedLocale].serverWrong)
  } finally {
    if (pending.get(key) === own) pending.delete(key)
  }

  return openEnvelope(envelope, parts)
}

/** What an envelope holds. Where the whole application responds to it, it does so here. */
export async function openEnvelope(
  envelope: ApiEnvelope,
  { mustAnswer, mayBeSignedOut }: Pick<ServiceRequest, 'mustAnswer' | 'mayBeSignedOut'> = {},
): Promise<unknown> {
  const outcome = judgeEnvelope(envelope, window.location.hash.includes('/ban'))
  if (outcome.effect) runEffect(outcome.effect, envelope.desc)
  if ('error' in outcome) {
    if (outcome.error.code === CLIENT_ERROR.notSignedIn && !mayBeSignedOut) await tellSignInEnded()
    throw outcome.error
  }
  if (mustAnswer && !('value' in outcome)) throw new RequestCancelled('The whole application responds')
  return outcome.value
}
