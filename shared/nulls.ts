/**
 * Many services write null where they have nothing. All JSON from a service is read here, so that the rest of the program
 * sees no null: such a field is absent, and such an entry is not in its list.
 */

/** The records and lists that held a null somewhere, by their cleaned copies. */
const originals = new WeakMap<object, object>()

/** Like `JSON.parse`, and throws like it. */
export function parseWithoutNulls(text: string): unknown {
  const value: unknown = JSON.parse(text)
  return text.includes('null') ? withoutNulls(value) : value
}

/** A record or list of an answer with its nulls, for sending it back unchanged. Anything else is returned as it is. */
export const asItCame = <T>(value: T): T => (originals.get(value as object) ?? value) as T

/** A list of an answer whose positions have a meaning: undefined stands where a null was. */
export const withGaps = <T>(list: readonly T[] = []): (T | undefined)[] =>
  asItCame(list).map(withoutNulls) as (T | undefined)[]

function withoutNulls(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value ?? undefined
  const entries = Object.values(value)
  const cleaned = entries.map(withoutNulls)
  if (cleaned.every((entry, index) => entry === entries[index])) return value

  const copy = Array.isArray(value)
    ? cleaned.filter((entry) => entry !== undefined)
    : Object.fromEntries(
        Object.keys(value)
          .map((name, index) => [name, cleaned[index]])
          .filter(([, entry]) => entry !== undefined),
      )
  originals.set(copy, value)
  return copy
}
