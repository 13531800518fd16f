import { groupBy } from 'lodash-es'
import type { Delimiter, MarkdownIt, Token } from 'markdown-it'
import { countOddities, worthAt } from './literalMarks'

/** All marks of one kind that stand side by side, such as "***". */
export interface Run {
  at: number
  marks: string
  /** How many of them begin and end a phrase. */
  opens: number
  closes: number
}

/** "*" or "**", which may begin and end a phrase. Three stars are one of each. */
interface Mark {
  run: Run
  marks: string
  /** What it is worth as a beginning and as an end. */
  begins: number
  ends: number
}

type Pair = [first: Mark, last: Mark]

/** Pairs that don't overlap, the last one first. */
interface Pairs {
  worth: number
  last?: Pair
  others?: Pairs
}

function marksOf(text: string, run: Run): Mark[] {
  const [begins, ends] = worthAt(text, run.at, run.marks)
  return (run.marks.match(/..?/g) ?? []).map((marks) => ({
    run,
    marks,
    begins: begins * marks.length,
    ends: ends * marks.length,
  }))
}

/** What it costs to set the words between two runs apart. */
function costOf(text: string, first: Run, last: Run): number {
  const phrase = text.slice(first.at + first.marks.length, last.at)
  const alone = /[*~]/.test(phrase) ? ['*', '**', '~~'].filter((marks) => phrase.split(marks).length % 2 === 0) : []
  return alone.length + 2 * countOddities(text[first.at - 1], phrase, text[last.at + last.marks.length])
}

/** Of all ways to pair marks of one kind, the one that is worth most. */
function pairAlike(text: string, marks: readonly Mark[]): Pair[] {
  const best: Pairs[] = [{ worth: 0 }] // for the first so many marks
  for (const [place, last] of marks.entries()) {
    let most = best[place]!
    for (const partner of [place - 2, place - 1]) {
      const [first, others] = [marks[partner], best[partner]]
      const highest = first && others ? others.worth + first.begins + last.ends : 0
      if (!first || first.run === last.run || highest <= most.worth) continue
      const worth = highest - costOf(text, first.run, last.run)
      if (worth > most.worth) most = { worth, last: [first, last], others }
    }
    best.push(most)
  }
  const pairs: Pair[] = []
  for (let rest = best.at(-1); rest?.last; rest = rest.others) pairs.push(rest.last)
  return pairs
}

/**
 * Finds the marks that set words apart. Often only its partner tells what a mark means, so all ways to pair them are compared.
 * A mark that is clearly markup is worth as much as it is long, one that may stand for itself nothing. What is odd about a
 * phrase costs 2, and 1 each kind of marks that would lose a partner inside it.
 * @param end where the text may go on: marks that are still open are paired with it
 */
export function pairMarks(text: string, runs: readonly Run[], end?: Run): Pair[] {
  const marks = runs.flatMap((run) => marksOf(text, run))
  return Object.values(groupBy(marks, 'marks')).flatMap((alike) =>
    pairAlike(text, end ? [...alike, { run: end, marks: '', begins: -Infinity, ends: 1 }] : alike),
  )
}

export const runAt = (at: number, marks: string): Run => ({ at, marks, opens: 0, closes: 0 })

function textOf({ type, nesting, content }: Token): string {
  if (type.startsWith('text') || type === 'html_inline') return content
  if (nesting !== 0) return nesting > 0 ? '[' : ']'
  return type.endsWith('break') ? '\n' : 'x'
}

/** Tells the parser which of its signs begin and end a phrase. */
function pairDelimiters(delimiters: readonly Delimiter[], text: string, places: readonly number[]): void {
  const runs: Run[] = []
  const signs: Delimiter[][] = []
  for (let first = 0; first < delimiters.length; first += signs.at(-1)!.length) {
    const { token, length } = delimiters[first]!
    const count = length || 1 // tildes come in pairs, which have no length
    runs.push(runAt(places[token]!, text.slice(places[token], places[token + count])))
    signs.push(delimiters.slice(first, first + count))
  }
  for (const [first, last] of pairMarks(text, runs)) {
    first.run.opens += first.marks.length
    last.run.closes += last.marks.length
  }
  for (const [index, { opens, closes }] of runs.entries())
    for (const [place, sign] of signs[index]!.entries()) {
      sign.open = place >= signs[index]!.length - opens
      sign.close = place < closes
    }
}

export function emphasisPairs(markdown: MarkdownIt): void {
  markdown.inline.ruler2.before('balance_pairs', 'match_pairs', ({ tokens, delimiters, tokens_meta }) => {
    let text = ''
    const places: number[] = []
    for (const token of tokens) {
      places.push(text.length)
      text += textOf(token)
    }
    pairDelimiters(delimiters, text, places)
    for (const nested of tokens_meta) if (nested?.delimiters) pairDelimiters(nested.delimiters, text, places)
  })
}
