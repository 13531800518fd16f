const SERIF = /宋|仿宋|楷|明|song|ming|kai|times|serif|roman|cambria|georgia|garamond|book antiqua|palatino/i
const SANS = /sans/i
const MONO = /mono|courier|consolas/i

/** The fonts that a file asks for, and what comes closest where they are missing. */
export function fontStack(names: readonly (string | undefined)[]): string | undefined {
  const known = [...new Set(names.filter((name): name is string => Boolean(name)))]
  if (known.length === 0) return undefined
  const isSerif = known.some((name) => SERIF.test(name) && !SANS.test(name))
  const kind = known.some((name) => MONO.test(name)) ? 'monospace' : isSerif ? 'serif' : 'sans-serif'
  return [...known.map((name) => JSON.stringify(name)), kind].join()
}
