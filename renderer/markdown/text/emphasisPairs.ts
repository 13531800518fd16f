import type { Delimiter, MarkdownIt, StateInline, Token } from 'markdown-it'
import { WIDE } from './wide'

const ASTERISK = 42
const TILDE = 126

const WIDE_BEFORE = new RegExp(`${WIDE.source}[^\\p{L}\\p{N}]*$`, 'u')
const WIDE_AFTER = new RegExp(`^[^\\p{L}\\p{N}]*${WIDE.source}`, 'u')
const NEAR = 10

/** Whether the nearest letter on either side belongs to a text without spaces between its words. */
const isAmongWide = (before: Token | undefined, after: Token | undefined): boolean =>
  WIDE_BEFORE.test(before?.content.slice(-NEAR) ?? '') || WIDE_AFTER.test(after?.content.slice(0, NEAR) ?? '')

const LETTER_BEFORE = /[a-z\d]$/i
const LETTER_AFTER = /^[a-z\d]/i

const isBreak = (token: Token): boolean => token.type.endsWith('break')
const spaceBefore = (token: Token | undefined): boolean => !token || isBreak(token) || /\s$/.test(token.content)
const spaceAfter = (token: Token | undefined): boolean => !token || isBreak(token) || /^\s/.test(token.content)

/** "2*3*4" multiplies. */
const isProduct = (before: Token | undefined, after: Token | undefined): boolean =>
  LETTER_BEFORE.test(before?.content ?? '') && LETTER_AFTER.test(after?.content ?? '')

/**
 * The standard tells opening marks from closing ones by the punctuation beside them, which needs the spaces that Chinese
 * text doesn't have: in `**注意：**请` the second mark counts as opening. Where only punctuation decided, this looks
 * at whether a mark of the same length is still open.
 */
function decideByOpenMarks(delimiters: Delimiter[], tokens: Token[]): void {
  const open = new Map<string, number>()
  for (let at = 0; at < delimiters.length;) {
    const first = delimiters[at]
    const length = first?.marker === ASTERISK ? (first.length ?? 1) : 1
    const run = delimiters.slice(at, at + length)
    at += length
    if (first?.marker !== ASTERISK && first?.marker !== TILDE) continue

    const [before, after] = [tokens[first.token - 1], tokens[first.token + length]]
    if (first.marker === ASTERISK && length === 1 && isProduct(before, after)) {
      Object.assign(first, { open: false, close: false })
      continue
    }
    const kind = `${first.marker} ${length}`
    const waiting = open.get(kind) ?? 0
    const isWide = isAmongWide(before, after)
    const closes = isWide && first.open && !first.close && waiting > 0 && !spaceBefore(before)
    const opens = isWide && first.close && !first.open && waiting === 0 && !spaceAfter(after)
    if (closes || opens) for (const mark of run) Object.assign(mark, { open: opens, close: closes })
    if (first.close && waiting > 0) open.set(kind, waiting - 1)
    else if (first.open) open.set(kind, waiting + 1)
  }
}

export function emphasisPairs(markdown: MarkdownIt): void {
  markdown.inline.ruler2.before('balance_pairs', 'match_pairs', (state: StateInline) => {
    decideByOpenMarks(state.delimiters, state.tokens)
    for (const nested of state.tokens_meta) if (nested?.delimiters) decideByOpenMarks(nested.delimiters, state.tokens)
  })
}
