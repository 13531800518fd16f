import { groupBy, uniq } from 'lodash-es'
import type { Delimiter, MarkdownIt, Token } from 'markdown-it'
import { isNoPhrase, worthAt } from './literalMarks'

/** All marks of one kind that stand side by side, such as "***". */
export interface Run {
  at: number
  marks: string
  /** How many of them begin and end a phrase. */
  opens: number
  closes: number
  /** The marks of the bold phrase in which they stand. */
  phrase?: readonly Run[]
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
  const marksIn = run.marks.match(/..?/g) ?? []
  const isText = Math.max(begins, ends) < 0
  // a phrase holds one mark at most, and those that are text count as one: "**138****5678**"
  return (isText ? uniq(marksIn) : marksIn).map((marks) => ({
    run,
    marks,
    begins: begins * marks.length,
    ends: ends * marks.length,
  }))
}

/** Whether words would begin in a bold phrase and end behind it, or the other way round. */
const isCrossing = (first: Run, last: Run): boolean =>
  first.phrase !== last.phrase && !first.phrase?.includes(last) && !last.phrase?.includes(first)

/** What it is worth to set the words between two marks apart. */
function worthOf(text: string, { run: first, begins }: Mark, { run: last, ends }: Mark): number {
  if (first === last || begins + ends <= 0 || isCrossing(first, last)) return 0
  const phrase = text.slice(first.at + first.marks.length, last.at)
  if (first.marks === '*' && isNoPhrase(text[first.at - 1], phrase, text[last.at + last.marks.length])) return 0
  const alone = /[*~]/.test(phrase) ? ['*', '**', '~~'].filter((marks) => phrase.split(marks).length % 2 === 0) : []
  return begins + ends - alone.length / 2
}

/** Of all ways to pair marks of one kind, the one that is worth most; of equal ones that which begins first. */
function pairAlike(text: string, marks: readonly Mark[]): Pair[] {
  const best: Pairs[] = [{ worth: 0 }] // for the first so many marks
  for (const [place, last] of marks.entries()) {
    let most = best[place]!
    for (const partner of [place - 2, place - 1]) {
      const [first, others] = [marks[partner], best[partner]]
      if (!first || !others) continue
      const worth = worthOf(text, first, last)
      if (worth > 0 && others.worth + worth > most.worth)
        most = { worth: others.worth + worth, last: [first, last], others }
    }
    best.push(most)
  }
  const pairs: Pair[] = []
  for (let rest = best.at(-1); rest?.last; rest = rest.others) pairs.push(rest.last)
  return pairs
}

/** Notes which marks stand in bold phrases. */
function enterPhrases(runs: readonly Run[], bold: readonly Pair[]): void {
  const lasts = new Map(bold.map(([first, last]) => [first.run, last.run]))
  let phrase: Run['phrase']
  for (const run of runs) {
    if (run === phrase?.[1]) phrase = undefined
    run.phrase = phrase
    const last = lasts.get(run)
    if (last) phrase = [run, last]
  }
}

/**
 * Finds the marks that set words apart. Often only its partner tells what a mark means, so all ways to pair them are compared:
 * a mark that is clearly markup is worth as much as it is long, and a phrase half a mark less for each kind of marks that
 * would lose a partner inside it. Bold phrases are found first, as two stars seldom mean anything else: no other may cross
 * them.
 * @param end where the text may go on: marks that are still open are paired with it
 */
export function pairMarks(text: string, runs: readonly Run[], end?: Run): Pair[] {
  const marks = runs.flatMap((run) => marksOf(text, run))
  // worth less than any mark that is there
  const last = end ? [{ run: end, marks: '', begins: -Infinity, ends: 0.5 }] : []
  const { '**': twoStars = [], ...others } = groupBy(marks, 'marks')
  const bold = pairAlike(text, [...twoStars, ...last])
  enterPhrases(runs, bold)
  return [...bold, ...Object.values(others).flatMap((alike) => pairAlike(text, [...alike, ...last]))]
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
