import { parseWithoutNulls } from '../../shared/nulls'

/** Reading what the service sends without a fixed form: members may be missing, named in two ways, or JSON in a text. */
export type Fields = Record<string, unknown>

/** An object that isn't a list. */
export function asFields(value: unknown): Fields | undefined {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Fields) : undefined
}

export function parseJson(text: string): unknown {
  try {
    return parseWithoutNulls(text)
  } catch {
    return undefined
  }
}

/** An object, given as itself or as JSON. */
export const parseFields = (value: unknown): Fields | undefined =>
  asFields(typeof value === 'string' ? parseJson(value) : value)

export const isGiven = (value: unknown): value is NonNullable<unknown> =>
  value !== undefined && value !== null && value !== ''

export const firstGiven = (...values: unknown[]): unknown => values.find(isGiven)

/** The first value that is a non-empty text or a number, as text. */
export function firstText(...values: unknown[]): string {
  const isFilled = (value: unknown): value is string | number =>
    typeof value === 'number' || (typeof value === 'string' && value !== '')
  return String(values.find(isFilled) ?? '')
}

/** A form carries line breaks as "\\r\\n", and the service keeps them so. */
export const withLineFeeds = (text: string): string => text.replaceAll('\r\n', '\n')

/** A text to read, for a value that may be an object. */
export const displayText = (value: unknown): string =>
  typeof value === 'object' && value !== null ? JSON.stringify(value) : firstText(value)

export const asList = (value: unknown): unknown[] => (Array.isArray(value) ? value : [])

/** The objects in a list. */
export const listOfFields = (value: unknown): Fields[] =>
  asList(value).filter((item): item is Fields => asFields(item) !== undefined)

/** Milliseconds since 1970, or undefined for what is no date. */
export function readTime(value: unknown): number | undefined {
  if (typeof value !== 'string' && typeof value !== 'number' && !(value instanceof Date)) return undefined
  const time = new Date(value).getTime()
  return Number.isNaN(time) ? undefined : time
}
