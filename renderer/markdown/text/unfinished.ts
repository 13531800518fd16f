import type { Token } from 'markdown-it'

/** Line beginnings that mean nothing yet: a list, a rule, a heading's underline, a table. */
const HALF_LINE = /\n(?:[-=*+#>_`~]{1,3}|\d{1,3}[.)]?)[ \t]*$|(?:^|\n)\|[^\n]*(?:\n[ \t|:-]*)?$/
/** What may be the beginning of a formula or a tag; other dollar signs belong to prices, other "<" compare. */
const BEGUN: Record<string, RegExp> = {
  $: /^\$(?:\s*[a-z]?\s*$|[^\p{Script=Han}]{0,150}$(?<=[\\^_{=][^]*))/iu,
  '<': /^<\/?[a-z][\w-]*(?:\s[^<>]*=[^<>]*|\s*)$/i,
}

/** Where a mark of code, formula, link or tag begins, and the whole of it when its end has come. */
const STARTS = /\\[([]?|`+|\$\$?|!?\[|<\/?[a-z]/gi
const WHOLE: [RegExp, (start: string) => RegExp][] = [
  [/^`/, (start) => new RegExp(`${start}[^]*?[^\`]${start}(?!\`)`, 'y')],
  [/^\\\(/, () => /\\\([^]*?\\\)/y],
  [/^\\\[/, () => /\\\[[^]*?\\\]/y],
  [/^\$\$/, () => /\$\$[^]*?\$\$/y],
  [/^\$/, () => /\$[^]*?\$/y],
  [/^!?\[/, () => /!?\[[^\]]*\](?:\([^)]*\)|(?=[^(]))/y],
  [/^</, () => /<[^>]{0,300}>/y],
  [/^\\/, () => /\\[^]/y],
]

function isBegun(start: string, rest: string): boolean {
  const begun = BEGUN[start.startsWith('<') ? '<' : start]
  return begun ? rest.length < 300 && begun.test(rest) : true
}

/** The first mark whose end is missing. */
function findUnfinished(text: string): { at: number; start: string } | undefined {
  STARTS.lastIndex = 0
  for (let found = STARTS.exec(text); found; found = STARTS.exec(text)) {
    const [start] = found
    const whole = WHOLE.find(([kind]) => kind.test(start))?.[1](start)
    if (!whole) continue
    whole.lastIndex = found.index
    if (whole.test(text)) STARTS.lastIndex = whole.lastIndex
    else if (isBegun(start, text.slice(found.index))) return { at: found.index, start }
  }
  return undefined
}

/** Closes the emphasis that is still open. */
function closeEmphasis(text: string): string {
  const open: string[] = []
  for (const [mark] of text.replace(/`[^`]*`/g, '').matchAll(/\*\*|~~/g)) {
    if (open.at(-1) === mark) open.pop()
    else open.push(mark)
  }
  const last = open.at(-1)
  if (!last) return text
  const shown = text.trimEnd()
  return shown.endsWith(last) ? closeEmphasis(shown.slice(0, -last.length)) : shown + open.toReversed().join('')
}

/** Ends a text that breaks off inside a mark, so that no half of a mark flashes up while the rest is on its way. */
export function endCalmly(text: string): string {
  const lines = text.replace(HALF_LINE, '')
  const unfinished = findUnfinished(lines)
  if (!unfinished) return closeEmphasis(lines.replace(/(^|[^*])\*$/, '$1'))
  const { at, start } = unfinished
  const before = lines.slice(0, at)
  if (start.startsWith('`')) return lines.endsWith('`') ? closeEmphasis(before) : closeEmphasis(lines + start)
  // a link's words are shown at once, its address never
  const words = start === '[' ? /^\[(?!\^)([^\]]*)/.exec(lines.slice(at))?.[1] : ''
  return closeEmphasis(before + (words ?? ''))
}

/** The last line of this block may go on: half an address leads to another host, or nowhere, and half a JSON can't be read. */
export const endsInLine = (token: Token | undefined): boolean =>
  Boolean(token?.meta?.growing) && !token!.content.endsWith('\n')

/** Calms the end of a growing text's last block. Answers whether it had to. */
export function calmEnding(tokens: readonly Token[], lastLine: string): boolean {
  const underline = /^\s*[-=]+\s*$/.test(lastLine) && tokens[0]?.type === 'heading_open'
  if (underline) for (const token of tokens) if (token.tag === 'h1' || token.tag === 'h2') token.tag = 'p'

  const last = tokens.findLast(({ type }) => type === 'inline' || type === 'fence')
  if (last?.type === 'fence') {
    last.meta = { growing: true }
    last.content = last.content.replace(/(?<![^\n])(`{1,2}|~{1,2})$/, '') // half of the mark that closes it
  }
  if (last?.type !== 'inline') return underline || last !== undefined
  const calm = endCalmly(last.content)
  if (calm === last.content) return underline
  last.content = calm
  return true
}
