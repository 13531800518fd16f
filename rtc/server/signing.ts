import { Ending } from '../Ending'

/** Milliseconds, after which the function counts as failed. */
const TIME_LIMIT = 10_000

/** What the application's signing function answers: pairs that take the signature's place. */
export interface CustomSignParams {
  getHeader?: Record<string, string>
  getQuery?: Record<string, string>
}

export type SignFunction = () => Promise<CustomSignParams>

/** The function is the application's, and may never answer. */
export async function askToSign(sign: SignFunction): Promise<CustomSignParams> {
  const patience = new Ending()
  const timer = setTimeout(() => patience.end(new Error('onCustomSignParam has not answered')), TIME_LIMIT)
  try {
    return await patience.during(sign())
  } finally {
    clearTimeout(timer)
  }
}

/** Reads one of the two records; what the application answered never stands in the error. */
export function signedPairs(params: CustomSignParams, part: keyof CustomSignParams): [string, string][] {
  const pairs: unknown = params[part]
  if (pairs === undefined) return []
  if (pairs === null || typeof pairs !== 'object') throw new Error(`onCustomSignParam.${part} is not a object`)
  if (Array.isArray(pairs)) throw new Error(`onCustomSignParam.${part} result is not an object`)
  return Object.entries(pairs as Record<string, string>)
}
