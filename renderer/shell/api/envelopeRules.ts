import { BUSINESS_CODE, type ApiEnvelope } from '../../../shared/service/envelope'
import { CLIENT_ERROR, ClientError } from './clientError'

/** What the whole application does about an answer, beside what its caller gets. */
export type Effect = 'offer-reopening' | 'show-suspension' | 'return-to-desk'

export type Outcome = { effect?: Effect } & ({ value?: unknown } | { error: ClientError })

/** The suspension page reads the codes itself, so there every other answer reaches it whole. */
export function judgeEnvelope(envelope: ApiEnvelope, onSuspensionPage: boolean, heedsFlag = false): Outcome {
  const { code, desc, data, flag } = envelope
  if (code === BUSINESS_CODE.success && !(heedsFlag && flag === false)) return { value: data }
  if (code === BUSINESS_CODE.notSignedIn || code === BUSINESS_CODE.signInExpired)
    return { error: new ClientError(CLIENT_ERROR.notSignedIn, desc, envelope) }
  if (code === BUSINESS_CODE.accountDeleted && !onSuspensionPage) return { effect: 'offer-reopening' }
  if (code === BUSINESS_CODE.accountSuspended && !onSuspensionPage) return { effect: 'show-suspension' }

  const effect = code === BUSINESS_CODE.informationUnavailable ? 'return-to-desk' : undefined
  if (onSuspensionPage) return { value: envelope, effect }
  return { error: new ClientError(CLIENT_ERROR.business, desc, envelope), effect }
}
