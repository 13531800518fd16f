import { BUSINESS_CODE, type ApiEnvelope } from '../../../shared/service/envelope'
import { HostRefusal } from '../host'
import { isSignInEnded } from './signInEnded'

export const CLIENT_ERROR = {
  /** No answer, the time limit, or any failure status but 401. */
  transport: 100,
  notSignedIn: 101,
  /** The service answered, and refused. */
  business: 200,
} as const

/** What a failed service call rejects with. `msg` is for the user; `detail` is there when the service answered. */
export class ClientError extends Error {
  override readonly name = 'ClientError'
  readonly code: number

  constructor(
    code: number | undefined,
    readonly msg = '',
    readonly detail?: ApiEnvelope,
  ) {
    super(msg)
    this.code = code || CLIENT_ERROR.business
  }
}

/** A newer identical request took the place of this one, or its caller gave it up. Nothing to tell the user. */
export class RequestCancelled extends Error {
  override readonly name = 'RequestCancelled'
}

export const isCancelled = (error: unknown): boolean => error instanceof RequestCancelled

/** Nothing to tell the user: the call was cancelled, or the whole application has told about it. */
export function isTold(error: unknown): boolean {
  if (!(error instanceof ClientError)) return isCancelled(error)
  const { code, detail } = error
  return detail?.code === BUSINESS_CODE.informationUnavailable || (code === CLIENT_ERROR.notSignedIn && isSignInEnded())
}

/** The service or the host refuses. Anything else is a fault of the page. */
export const isExpected = (error: unknown): boolean =>
  isCancelled(error) || error instanceof ClientError || error instanceof HostRefusal

/** What to tell the user about a failure, if anything. */
export function failureText(error: unknown, fallback: string): string | undefined {
  if (isTold(error)) return undefined
  if (error instanceof HostRefusal) return error.message
  return (error instanceof ClientError && error.msg) || fallback
}
