import type { ApiEnvelope } from '../../../shared/service/envelope'
import { runEffect } from './applicationEffects'
import { tellSignInEnded } from './signInEnded'
import { CLIENT_ERROR, ClientError, RequestCancelled } from './clientError'
import { judgeEnvelope } from './envelopeRules'
import { localeConfig } from '../texts'
import { persistedLocale } from '../texts/locale'
import { requestKey } from './requestKey'
import { send, type ServiceRequest, takeEarly } from './send'

/** The newest request under each key. */
const pending = new Map<string, AbortController>()

/**
 * Asks the service and resolves the payload. A newer identical request cancels an older one.
 * Where the whole application responds (account deleted or suspended) it resolves nothing; see `mustAnswer`.
 */
export async function request(parts: ServiceRequest): Promise<unknown> {
  const key = requestKey(parts)
  // the key may hold a password, so the reason doesn't name it
  pending.get(key)?.abort('A newer identical request took its place')
  const own = new AbortController()
  pending.set(key, own)
  const signal = parts.signal ?? own.signal

  let envelope: ApiEnvelope
  try {
    const early = takeEarly(key)
    envelope = (early && (await early)) ?? (await send(parts, signal))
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
  { mustAnswer, mayBeSignedOut, heedsFlag }: Pick<ServiceRequest, 'mustAnswer' | 'mayBeSignedOut' | 'heedsFlag'> = {},
): Promise<unknown> {
  const outcome = judgeEnvelope(envelope, window.location.hash.includes('/ban'), heedsFlag)
  if (outcome.effect) runEffect(outcome.effect, envelope.desc)
  if ('error' in outcome) {
    if (outcome.error.code === CLIENT_ERROR.notSignedIn && !mayBeSignedOut) await tellSignInEnded()
    throw outcome.error
  }
  if (mustAnswer && !('value' in outcome)) throw new RequestCancelled('The whole application responds')
  return outcome.value
}
