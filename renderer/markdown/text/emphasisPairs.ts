import type { Delimiter, MarkdownIt, StateInline, Token } from 'markdown-it'
import { isCalculation, meaningOf, type MarkRun } from './literalMarks'
import { WIDE } from './wide'

/** A run of marks that may begin or end something. */
export interface Marks extends MarkRun {
  opens: boolean
  closes: boolean
}

/** So many characters before a mark and behind it tell what it means. */
const BEFORE = 10
const AFTER = 30

/** Whether a mark belongs to a text without spaces between its words. */
const isAmongWide = ({ before, after }: Marks): boolean =>
  WIDE.test(before) || WIDE.test(after.slice(0, BEFORE)) || /^[“”]/.test(after)

/** Before these nothing begins. */
const ENDS_PHRASE = /^(?:[\s，。、；：！？）】》」』”’]|[,.;:!?)\]]+\s)/

/**
 * Whether only the punctuation beside a mark decided that it begins or ends something. Between words with spaces a single
 * star rather stands for itself.
 */
const isUncertain = (run: Marks): boolean =>
  run.opens !== run.closes && !run.marks.startsWith('_') && (run.marks === '**' || isAmongWide(run))

/**
 * Decides which marks begin and end something. The standard tells them apart by the punctuation beside them, which needs
 * the spaces that Chinese text doesn't have: in `**注意：**请` the second mark counts as opening. Where only punctuation
 * decided, this looks at whether a mark of the same length is still open.
 * @param calculates see `isCalculation`
 */
export function pairMarks(runs: readonly Marks[], calculates: boolean): void {
  const meanings = runs.map((run, index) => meaningOf(run, runs[index + 1], calculates))
  /** Of each run whether the next markup of its length can only end something. */
  const endsNext: boolean[] = []
  const next = new Map<string, boolean>()
  for (let index = runs.length - 1; index >= 0; index--) {
    const run = runs[index]!
    endsNext[index] = next.get(run.marks) ?? false
    // right behind a word a single star rather ends something
    const mayOpen = run.opens || (run.marks !== '*' && isUncertain(run) && !ENDS_PHRASE.test(run.after))
    if (meanings[index] === 'markup') next.set(run.marks, run.closes && !mayOpen)
  }

  const open = new Map<string, number>()
  for (const [index, run] of runs.entries()) {
    const { marks, before, after } = run
    const [waiting, meaning] = [open.get(marks) ?? 0, meanings[index]]
    const isOpen = waiting > 0 || (marks.length > 3 && Boolean(open.get(marks.slice(0, 2))))
    const needsPartner = isOpen ? !endsNext[index] : endsNext[index] && !/[-+=*/]/.test(after)
    if (meaning === 'text' || (meaning === 'calculation' && !needsPartner) || (meaning === 'closes' && !isOpen)) {
      Object.assign(run, { opens: false, closes: false })
      continue
    }
    const isFree = isUncertain(run) && (meaning !== 'calculation' || marks === '*') // "(a+b)**2" ends nothing
    const goesOn = (marks === '*' ? /[\s({（，、,;；=+/]$/ : /[\s({（]$/).test(before)
    const closes = isFree && run.opens && waiting > 0 && !goesOn
    const opens = isFree && run.closes && waiting === 0 && !ENDS_PHRASE.test(after)
    if (closes || opens) Object.assign(run, { opens, closes })
    if (run.closes && waiting > 0) open.set(marks, waiting - 1)
    else if (run.opens) open.set(marks, waiting + 1)
  }
}

const PUNCTUATION = /^[\p{P}\p{S}]/u

/** The runs of a text without code and formulas, as the standard takes them by what stands beside them. */
export function runsIn(text: string): (Marks & { at: number })[] {
  const found = [...text.matchAll(/\*+|_+|~~/g)]
  return found.map(({ 0: marks, index: at }, place) => {
    const end = at + marks.length
    const before = text.slice(Math.max(at - BEFORE, 0), at) || '\n'
    const after = text.slice(end, Math.min(end + AFTER, found[place + 1]?.index ?? text.length)) || '\n'
    const [last, next] = [before.slice(-1), text[end] ?? '\n']
    const opens = !/\s/.test(next) && (!PUNCTUATION.test(next) || /\s/.test(last) || PUNCTUATION.test(last))
    const closes = !/\s/.test(last) && (!PUNCTUATION.test(last) || /\s/.test(next) || PUNCTUATION.test(next))
    if (!marks.startsWith('_')) return { at, marks, before, after, opens, closes }
    return {
      at,
      marks,
      before,
      after,
      opens: opens && (!closes || PUNCTUATION.test(last)),
      closes: closes && (!opens || PUNCTUATION.test(next)),
    }
  })
}

function textOf(token: Token | undefined): string {
  if (!token || token.type.endsWith('break')) return '\n'
  if (token.type.startsWith('math')) return 'x'
  return token.content || '['
}

function pairDelimiters(delimiters: readonly Delimiter[], tokens: readonly Token[], calculates: boolean): void {
  if (delimiters.length === 0) return
  const runs: (Marks & { first: number })[] = []
  for (let first = 0; first < delimiters.length;) {
    const { marker = 0, length = 0, token = 0, open = false, close = false } = delimiters[first] ?? {}
    const count = length || 1 // tildes come in pairs, which have no length
    runs.push({
      marks: length === 0 ? '~~' : String.fromCharCode(marker).repeat(length),
      before: textOf(tokens[token - 1]).slice(-BEFORE),
      after: textOf(tokens[token + count]).slice(0, AFTER),
      opens: open,
      closes: close,
      first,
    })
    first += count
  }
  pairMarks(runs, calculates)
  for (const [index, { first, opens, closes }] of runs.entries())
    for (const mark of delimiters.slice(first, runs[index + 1]?.first)) {
      mark.open = opens
      mark.close = closes
    }
}

export function emphasisPairs(markdown: MarkdownIt): void {
  markdown.inline.ruler2.before('balance_pairs', 'match_pairs', (state: StateInline) => {
    const calculates = isCalculation(state.src)
    pairDelimiters(state.delimiters, state.tokens, calculates)
    for (const nested of state.tokens_meta)
      if (nested?.delimiters) pairDelimiters(nested.delimiters, state.tokens, calculates)
  })
}
