import type { MarkdownIt, RendererRule, StateBlock, StateInline } from 'markdown-it'
import { WIDE } from './wide'
import { findEnd, findLaterEnd } from './openEnds'

interface Delimiters {
  open: string
  close: string
}

const blockFormulas: Delimiters[] = [
  { open: '\\[', close: '\\]' },
  { open: '$$', close: '$$' },
]
/** In this order, so that "$$" isn't taken for two empty formulas. */
const inlineFormulas: Delimiters[] = [
  { open: '\\[', close: '\\]' },
  { open: '\\(', close: '\\)' },
  { open: '$$', close: '$$' },
  { open: '$', close: '$' },
]

/** Prices, not a formula: "票价$20，学生票$10". */
const isChineseText = (text: string): boolean => WIDE.test(text) && !/[\\^_{}]/.test(text)

/** No price and no variable of a program holds one. */
const COMMAND = /\\[a-z]/i
/** What a formula right behind a figure holds: "5$m/s$", "2$x$" */
const UNIT = /^[a-z]{1,4}(?:[/^·][a-z\d]{1,4})*$/i
/** What a formula doesn't end with, as the colon in "$HOME/bin:$PATH". */
const ENDS_OPEN = /[^\p{L}\p{N})\]}'!|]$/u
const PROSE = /[a-z]{2,} +[a-z]{2,}/i
/** "$5! Only today", but not "$5! = 120$" */
const SENTENCE_END = /[.;!?](?:\s*\n|\s+[a-z]{2})/i

/** Whether dollar signs stand around a formula and not before amounts, cells or variables. */
function isBetweenDollars(text: string, start: number, end: number): boolean {
  const [before, formula, behind] = [text.charAt(start - 2), text.slice(start, end), text.slice(end + 1, end + 3)]
  const isBehindWord = /[a-z\d]/i.test(before) && !/^[\^_\\]/.test(formula)
  if (isChineseText(formula) || (isBehindWord && !(/\d/.test(before) && UNIT.test(formula)))) return false
  if (COMMAND.test(formula)) return true
  if (SENTENCE_END.test(formula)) return false
  const isSpaced = /^\s/.test(formula)
  if (isSpaced && before === '$') return false
  if (/\s$/.test(formula) && (!isSpaced || PROSE.test(formula))) return false
  if ((isSpaced ? /^\s?\d/ : /^\d/).test(behind)) return false
  return !(/^[a-z{(]/i.test(behind) && ENDS_OPEN.test(formula))
}

/** Levels of prices, such as "$$" and "$$$", are no marks of a formula. */
function isBetweenDoubles(text: string, start: number, end: number): boolean {
  const formula = text.slice(start, end)
  if (text[start - 3] === '$' || formula.startsWith('$') || text[end + 2] === '$') return false
  return /[\p{L}\p{N}\\]/u.test(formula) && !isChineseText(formula)
}

/** Brackets that were kept from being a link: "[12]" written as "\[12\]", and "[[x]]". */
const IN_BRACKETS = /^(?:[\d\s,，–-]+$|\\\[)/

/** The formula that begins at this place of a text, with its marks. */
export function formulaAt(text: string, at: number): string | undefined {
  for (const { open, close } of inlineFormulas) {
    if (!text.startsWith(open, at)) continue
    const start = at + open.length
    const end = findEnd(text, close, start)
    if (end <= start) continue
    if (open === '$' && !isBetweenDollars(text, start, end)) continue
    if (open === '$$' && !isBetweenDoubles(text, start, end)) continue
    if (open === '\\[' && (text.endsWith(open, at) || IN_BRACKETS.test(text.slice(start, end)))) continue
    return text.slice(at, end + close.length)
  }
  return undefined
}

function inlineFormula(state: StateInline, silent: boolean): boolean {
  if (silent || !/[\\$]/.test(state.src.charAt(state.pos))) return false
  const formula = formulaAt(state.src, state.pos)
  if (!formula || state.pos + formula.length > state.posMax) return false
  state.push(formula.startsWith('$$') ? 'math_display' : 'math_inline', 'math', 0).content = formula
  state.pos += formula.length
  return true
}

/** A formula that begins its first line and ends its last one. */
function blockFormula(state: StateBlock, start: number, end: number, silent: boolean): boolean {
  const begin = (state.bMarks[start] ?? 0) + (state.tShift[start] ?? 0)
  const marks = blockFormulas.find(({ open }) => state.src.startsWith(open, begin))
  if (!marks) return false
  const last = state.eMarks[end - 1] ?? 0
  const close = findLaterEnd(state.src, marks.close, begin + marks.open.length, { env: state.env, line: start })
  if (close < 0 || close + marks.close.length > last) return false

  let line = start
  while ((state.eMarks[line] ?? 0) < close) {
    line++
    if ((state.sCount[line] ?? 0) < state.blkIndent && !state.isEmpty(line)) return false
  }
  if (state.src.slice(close + marks.close.length, state.eMarks[line]).trim()) return false
  if (silent) return true
  const token = state.push('math_block', 'math', 0)
  token.block = true
  token.content = state.getLines(start, line + 1, state.blkIndent, false).trim() // without the marks of a quote around it
  token.map = [start, line + 1]
  state.line = line + 1
  return true
}

/**
 * Finds formulas between `$`, `$$`, `\(` and `\[`, and hands them on with these marks. Their markup is put in after the HTML
 * has been cleaned, which would take long for the many elements of a formula and tear some of them apart.
 */
export function formulas(markdown: MarkdownIt): void {
  markdown.inline.ruler.before('escape', 'math_inline', inlineFormula)
  markdown.block.ruler.after('blockquote', 'math_block', blockFormula, {
    alt: ['paragraph', 'reference', 'blockquote', 'list'],
  })
  const { escapeHtml } = markdown.utils
  const place =
    (tag: string, size: 'inline' | 'display'): RendererRule =>
    (tokens, index) =>
      `<${tag} data-formula="${size}">${escapeHtml(tokens[index]?.content ?? '')}</${tag}>`
  markdown.renderer.rules.math_inline = place('span', 'inline')
  markdown.renderer.rules.math_display = place('span', 'display')
  markdown.renderer.rules.math_block = (...values) => `${place('p', 'display')(...values)}\n`
}
