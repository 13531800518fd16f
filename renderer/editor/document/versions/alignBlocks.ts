import DiffMatchPatch from 'diff-match-patch'

/** A block of the one text beside that of the other; a missing one was added or taken away. */
export type Pair<T> = { before: T; after?: T } | { before?: undefined; after: T }

/** Texts that share less than this are two texts, not one that was changed. */
export const ALIKE = 0.4
/** How far from the diagonal a block may find its other half. */
const REACH = 8

/** The share of the shorter text's characters that occur in the longer one, measured by the longer one. */
export function paragraphSimilarity(one: string, other: string): number {
  if (one === other) return 1
  const [longer, shorter] = one.length > other.length ? [one, other] : [other, one]
  if (!shorter) return 0
  const known = new Set(longer.split(''))
  let count = 0
  for (const character of shorter.split('')) if (known.has(character)) count++
  return count / longer.length
}

/**
 * Puts blocks of two texts beside each other, in order: equal ones first, and between those whatever is alike.
 * @param keyOf equal for equal blocks
 */
export function alignBlocks<T>(
  before: readonly T[],
  after: readonly T[],
  keyOf: (block: T) => string,
  textOf: (block: T) => string,
  deadline: number,
): Pair<T>[] {
  const signs = new Map<string, string>()
  const signOf = (block: T): string => {
    const key = keyOf(block)
    const sign = signs.get(key) ?? String.fromCharCode(signs.size + 1)
    signs.set(key, sign)
    return sign
  }
  const write = (blocks: readonly T[]): string => blocks.map(signOf).join('')
  const changes = new DiffMatchPatch().diff_main(write(before), write(after), false, deadline)

  const pairs: Pair<T>[] = []
  let [at, to, removed, added] = [0, 0, 0, 0]
  const pairChanged = (): void => {
    pairs.push(...pairAlike(before.slice(at - removed, at), after.slice(to - added, to), textOf))
    removed = added = 0
  }
  for (const [kind, { length }] of changes) {
    if (kind === 0) {
      pairChanged()
      for (let index = 0; index < length; index++)
        pairs.push({ before: before[at + index]!, after: after[to + index]! })
    }
    if (kind <= 0) at += length
    if (kind >= 0) to += length
    if (kind < 0) removed += length
    if (kind > 0) added += length
  }
  pairChanged()
  return pairs
}

/** Lists with more combinations than this are halved first. */
const MOST_COMBINATIONS = 1_000_000

/** The pairs that are most alike in all, without crossing. */
function pairAlike<T>(before: readonly T[], after: readonly T[], textOf: (block: T) => string): Pair<T>[] {
  if (before.length * after.length > MOST_COMBINATIONS) {
    const [row, column] = [before.length >> 1, after.length >> 1]
    return [
      ...pairAlike(before.slice(0, row), after.slice(0, column), textOf),
      ...pairAlike(before.slice(row), after.slice(column), textOf),
    ]
  }
  const compare = comparerOf(before.map(textOf), after.map(textOf))
  const reach = Math.abs(before.length - after.length) + REACH
  const width = after.length + 1
  /** The best sum for what follows a place in both lists. */
  const best = new Float64Array((before.length + 1) * width)
  const likeness = new Float64Array(best.length)
  for (let row = before.length - 1; row >= 0; row--) {
    for (let column = after.length - 1; column >= 0; column--) {
      const place = row * width + column
      const alone = Math.max(best[place + width]!, best[place + 1]!)
      const alike = Math.abs(row - column) <= reach ? compare(row, column) : 0
      likeness[place] = alike >= ALIKE ? alike : 0
      best[place] = likeness[place] ? Math.max(alone, alike + best[place + width + 1]!) : alone
    }
  }
  const pairs: Pair<T>[] = []
  let [row, column] = [0, 0]
  while (row < before.length || column < after.length) {
    const place = row * width + column
    const isPair = row < before.length && column < after.length && likeness[place]! > 0
    if (isPair && best[place] === likeness[place]! + best[place + width + 1]!)
      pairs.push({ before: before[row++]!, after: after[column++]! })
    else if (row < before.length && (column === after.length || best[place] === best[place + width]))
      pairs.push({ before: before[row++]! })
    else pairs.push({ after: after[column++]! })
  }
  return pairs
}

/** `paragraphSimilarity` of any two texts of the lists, in a tenth of the time: there may be a million pairs. */
function comparerOf(before: string[], after: string[]): (row: number, column: number) => number {
  const numbers = new Map<string, number>()
  const read = (text: string): Uint16Array =>
    Uint16Array.from(text, (character) => {
      const number = numbers.get(character) ?? numbers.size
      numbers.set(character, number)
      return number
    })
  const [ones, others] = [before.map(read), after.map(read)]
  const index = (text: Uint16Array): Uint8Array => {
    const known = new Uint8Array(numbers.size)
    for (const number of text) known[number] = 1
    return known
  }
  const [inOnes, inOthers] = [ones.map(index), others.map(index)]
  return (row, column) => {
    const [one, other] = [ones[row]!, others[column]!]
    const [shorter, known] = one.length > other.length ? [other, inOnes[row]!] : [one, inOthers[column]!]
    let count = 0
    for (let at = 0; at < shorter.length; at++) count += known[shorter[at]!]!
    return count / Math.max(one.length, other.length, 1)
  }
}
