/** What pages send may be anything. */
export const asFields = (value: unknown): Record<string, unknown> =>
  typeof value === 'object' && value !== null ? (value as Record<string, unknown>) : {}

/**
 * Anything but an array counts as empty. An element that is no object becomes `{}` and keeps its
 * place.
 */
export const listOf = (value: unknown): Record<string, unknown>[] => (Array.isArray(value) ? value.map(asFields) : [])

/**
 * Numbers aren't converted: 5 gives an empty string.
 */
export const asText = (value: unknown): string => (typeof value === 'string' ? value : '')
