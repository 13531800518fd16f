/*
 * Pairs Chromium's error names with their numbers, and holds the errors that loading reports by
 * itself.
 */
import numbers from './netErrors.json'

export interface NetError {
  code: number
  /** Such as "ERR_CONNECTION_REFUSED". */
  name: string
}

export const ABORTED: NetError = { code: -3, name: 'ERR_ABORTED' }
export const FAILED: NetError = { code: -2, name: 'ERR_FAILED' }
export const INVALID_URL: NetError = { code: -300, name: 'ERR_INVALID_URL' }

/** Reads Chromium's own text, such as "net::ERR_ABORTED". */
export function netError(text: string): NetError {
  const name = text.replace(/^net::/, '')
  // A name that the table lacks is kept, with -2 as its code.
  return { code: (numbers as Record<string, number>)[name] ?? FAILED.code, name }
}
