import type { Token } from 'markdown-it'
import { pairMarks, runAt } from './emphasisPairs'
import { formulaAt } from './math'
import { plainWordAt } from './plainWords'

/** Line beginnings that mean nothing yet: a list, a rule, a heading's underline, a table. */
const HALF_LINE = /\n(?:[-=*+#>_`~]{1,3}|\d{1,9}[.)]?)[ \t]*$|(?:^|\n)\|[^\n]*(?:\n[ \t|:-]*)?$/
/** The beginning of a link's target or of a remark, which may not be shown in the end. */
const HALF_TARGET = /^\[[^[\]\n]+\]:\s*(?:#[^\n]*|<?(?:h[tps]{0,4}|m[ailto]{0,5})?)$/
/**
 * What may be the beginning of a formula or a tag; other dollar signs belong to prices, other "<" compare. A formula has
 * Chinese words in its brackets only.
 */
const BEGUN: Record<string, RegExp> = {
  $: /^\$(?:\s*[a-z]?\s*$|[^\p{Script=Han}]{0,150}(?:\p{Script=Han}(?<=[\\^_][^]*[{[][^\]}]*)[^]{0,150})?$(?<=[\\^_{=|][^]*))/iu,
  '<': /^<(?:\/?[a-z][\w.+-]*(?:\s[^<>]*=[^<>]*|\s+[a-z-]{0,9}|\s*\/?)|(?:https?:|mailto:|[\w.+-]+@)[^\s<>]*)$/i,
}

/** Where a mark of code, formula, link or tag begins, and the whole of it when its end has come. */
const STARTS = /\\[([]?|`+|\$\$?|!?\[|<\/?[a-z]/gi
const WHOLE: [RegExp, (start: string) => RegExp][] = [
  [/^`/, (start) => new RegExp(`${start}[^]*?[^\`]${start}(?!\`)`, 'y')],
  [/^\\\(/, () => /\\\([^]*?\\\)/y],
  [/^\\\[/, () => /\\\[[^]*?\\\]/y],
  [/^!?\[/, () => /!?\[[^\]]*\](?:\([^)]*\)|(?=[^(]))/y],
  [/^</, () => /<[^>]{0,300}>/y],
  [/^\\/, () => /\\[^]/y],
]

/** Where that ends which begins here, if its end has come. */
function endOf(text: string, at: number, start: string): number | undefined {
  if (start.startsWith('$')) {
    const length = formulaAt(text, at)?.length
    if (length) return at + length
    // only the next such sign could have ended it, and right behind a word none begins a formula
    const isText =
      text.includes(start, at + start.length) ||
      /^(?:[a-z]\$[^$^_\\]|\d\$[^$^_\\a-z])/i.test(text.slice(at - 1, at + 2))
    return isText ? at + start.length : undefined
  }
  const word = start === '\\' ? plainWordAt(text, at) : undefined
  if (word) return at + word.length
  const whole = WHOLE.find(([kind]) => kind.test(start))?.[1](start)
  if (!whole) return undefined
  whole.lastIndex = at
  return whole.test(text) ? whole.lastIndex : undefined
}

function isBegun(start: string, rest: string): boolean {
  const begun = BEGUN[start.startsWith('<') ? '<' : start]
  return begun ? rest.length < 300 && begun.test(rest) : true
}

interface Part {
  at: number
  start: string
  end: number
}

/** The code, formulas, links and tags of a text, and the first mark whose end is missing. */
function findParts(text: string): { parts: Part[]; unfinished?: Omit<Part, 'end'> } {
  const parts: Part[] = []
  STARTS.lastIndex = 0
  for (let found = STARTS.exec(text); found; found = STARTS.exec(text)) {
    const { 0: start, index: at } = found
    const end = endOf(text, at, start)
    if (end !== undefined) {
      parts.push({ at, start, end })
      STARTS.lastIndex = end
    } else if (isBegun(start, text.slice(at))) return { parts, unfinished: { at, start } }
  }
  return { parts }
}

/** The same text, of the same length, with nothing inside its code, formulas, links and tags that could set words apart. */
function withoutInsides(text: string, parts: readonly Part[]): string {
  let [plain, last] = ['', 0]
  for (const { at, start, end } of parts) {
    const sides = start === '\\' || end - at < 3 ? 0 : 1
    plain += text.slice(last, at + sides) + 'x'.repeat(end - at - 2 * sides)
    last = end - sides
  }
  return plain + text.slice(last)
}

/** Tags within a sentence that are likely to get their end. */
const FORMAT = /^<(\/?)(a|b|code|del|em|font|i|ins|kbd|mark|s|small|span|strong|sub|sup|u)\b[^>]*>$/i

/** A mark or tag that has no end yet. */
interface Open {
  at: number
  end: string
}

const FEW_WORDS = /^[^，。；：、:;,!?！？\n]{0,60}$/

/** What sets words apart at the end of a text and is likely to be ended. */
function findOpen(text: string): Open[] {
  const { parts } = findParts(text)
  const tags: Open[] = []
  for (const { at, end } of parts) {
    const [tag, slash, name] = FORMAT.exec(text.slice(at, end)) ?? []
    const begun = tags.findLastIndex((open) => open.end === `</${name}>`)
    if (tag && !slash && !/^[\s:：]/.test(text.slice(end))) tags.push({ at, end: `</${name}>` })
    else if (slash && begun >= 0) tags.splice(begun, 1)
  }
  const plain = withoutInsides(text, parts)
  const runs = Array.from(plain.matchAll(/\*+|_+|~~/g), ({ 0: marks, index }) => runAt(index, marks))
  const end = runAt(plain.length, '')
  const marks = pairMarks(plain, runs, end).flatMap(([{ run, marks: mark, begins }, last]) => {
    if (last.run !== end || begins <= 0) return []
    // single stars and lines stand for themselves more often
    const isLikely = !/^(?:\*|_+)$/.test(run.marks) || FEW_WORDS.test(plain.slice(run.at + run.marks.length))
    return isLikely ? [{ at: run.at, end: mark }] : []
  })
  return [...tags, ...marks].toSorted((one, other) => one.at - other.at)
}

/**
 * Marks at the very end may be half, begin something, or end it: that comes again when all is closed. And nothing ends behind
 * a bracket that opens.
 */
const LAST_SIGNS =
  /(?:(?<!\\)[*_~（【《「『“‘([{])+$|<(?:a|b|code|del|em|font|i|ins|kbd|mark|s|small|span|strong|sub|sup|u)>$/

/** Characters. What begins further up in a long paragraph isn't looked for at every piece that comes. */
const NEAR_END = 1000
const FARTHEST = 5000

/** Closes the emphasis and the tags that are still open. */
function closeMarks(unclosed: string): string {
  const line = unclosed.lastIndexOf('\n', unclosed.length - NEAR_END) + 1
  const start = Math.max(line, unclosed.length - FARTHEST)
  const text = unclosed.slice(start).replace(LAST_SIGNS, '')
  const ends = findOpen(text).map(({ end }) => end)
  return unclosed.slice(0, start) + (ends.length > 0 ? text.trimEnd() + ends.toReversed().join('') : text)
}

/** Ends a text that breaks off inside a mark, so that no half of a mark flashes up while the rest is on its way. */
export function endCalmly(text: string): string {
  const lines = text.replace(HALF_LINE, '').replace(HALF_TARGET, '').replace(/<\/?$/, '')
  const { unfinished } = findParts(lines)
  if (!unfinished) return closeMarks(lines)
  const { at, start } = unfinished
  const before = lines.slice(0, at)
  if (start.startsWith('`')) return closeMarks(lines.endsWith('`') ? before : lines + start)
  // a link's words are shown at once, its address never
  const words = start === '[' ? /^\[(?!\^)([^\]]*)/.exec(lines.slice(at))?.[1] : ''
  return closeMarks(before + (words ?? ''))
}

/** The last line of this block may go on: half an address leads to another host, or nowhere, and half a JSON can't be read. */
export const endsInLine = (token: Token | undefined): boolean =>
  Boolean(token?.meta?.growing) && !token!.content.endsWith('\n')

/** Calms the end of a growing text's last block. Answers whether it had to. */
export function calmEnding(tokens: readonly Token[], lastLine: string): boolean {
  const underline = /^\s*[-=]+\s*$/.test(lastLine) && tokens[0]?.type === 'heading_open'
  if (underline) for (const token of tokens) if (token.tag === 'h1' || token.tag === 'h2') token.tag = 'p'

  const place = tokens.findLastIndex(
    ({ type, content }) => (type === 'inline' && content) || type === 'fence' || type === 'html_block',
  )
  const last = tokens[place]
  // behind a cell that has ended the next one hasn't begun
  const isBehindCell = /[^\\]\|\s*$/.test(lastLine) && !last?.content.endsWith('|')
  if (tokens[place + 1]?.type === 'td_close' && isBehindCell) return false
  if (last?.type === 'fence') {
    last.meta = { growing: true }
    last.content = last.content.replace(/(?<![^\n])(`{1,2}|~{1,2})$/, '') // half of the mark that closes it
  }
  if (last?.type === 'html_block') last.content = last.content.replace(/&lt;\/?(?:[a-z][^<>]{0,300})?$/i, '') // half a tag
  if (last?.type !== 'inline') return underline || last !== undefined
  const calm = endCalmly(last.content)
  if (calm === last.content) return underline
  last.content = calm
  return true
}
