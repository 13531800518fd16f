/** What the application's signing function answers: pairs that take the signature's place. */
export interface CustomSignParams {
  getHeader?: Record<string, string>
  getQuery?: Record<string, string>
}

export type SignFunction = () => Promise<CustomSignParams>

/** Reads one of the two records; what the application answered never stands in the error. */
export function signedPairs(params: CustomSignParams, part: keyof CustomSignParams): [string, string][] {
  const pairs: unknown = params[part]
  if (pairs === undefined) return []
  if (pairs === null || typeof pairs !== 'object') throw new Error(`onCustomSignParam.${part} is not a object`)
  if (Array.isArray(pairs)) throw new Error(`onCustomSignParam.${part} result is not an object`)
  return Object.entries(pairs as Record<string, string>)
}
