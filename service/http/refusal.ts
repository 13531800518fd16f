import { BUSINESS_CODE } from '../../shared/service/envelope'

/** A failure that concerns only the call itself. */
const ORDINARY = 40000

/** Thrown to answer with a business code and a text for the user. */
export class Refusal extends Error {
  readonly code: number
  readonly data: unknown

  constructor(message: string, code: number = ORDINARY, data?: unknown) {
    super(message)
    this.code = code
    this.data = data
  }
}

export const notSignedIn = () => new Refusal('尚未登录，请重新登录', BUSINESS_CODE.notSignedIn)
