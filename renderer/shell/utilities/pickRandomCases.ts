/** Each entry is equally likely, none comes twice. */
export function pickRandomCases<T>(cases: readonly T[], count = 3): T[] {
  const left = [...cases]
  return Array.from({ length: Math.min(count, left.length) }, () =>
    left.splice(Math.floor(Math.random() * left.length), 1),
  ).flat() as T[]
}
