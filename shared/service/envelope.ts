/** The body of every answer of the service. */
export interface ApiEnvelope<Data = unknown> {
  /** One of `BUSINESS_CODE`, or another number for a failure that only the caller understands. */
  code: number
  /** For the user; set on failures. */
  desc?: string
  data?: Data
  /** False is a refusal, whatever the code, but only for the two calls of `taskFiles`. */
  flag?: boolean
}

/** Codes with a meaning for the whole application. */
export const BUSINESS_CODE = {
  success: 0,
  informationUnavailable: 10003,
  accountSuspended: 10004,
  notSignedIn: 80000,
  signInExpired: 90000,
  accountDeleted: 99900,
} as const
