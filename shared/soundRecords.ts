/** The records of a stored list that have these fields: a damaged one costs itself, not the list. */
export function soundRecords<T extends object>(
  stored: unknown,
  fields: Partial<Record<keyof T & string, 'string' | 'number'>>,
): T[] {
  const isSound = (value: unknown): value is T =>
    typeof value === 'object' &&
    value !== null &&
    Object.entries(fields).every(([name, type]) => typeof (value as Record<string, unknown>)[name] === type)
  return Array.isArray(stored) ? stored.filter(isSound) : []
}
