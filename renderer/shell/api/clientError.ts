import type { ApiEnvelope } from '../../../shared/service/envelope'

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
