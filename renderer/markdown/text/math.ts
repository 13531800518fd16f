import type { MarkdownIt, RendererRule, StateBlock, StateInline } from 'markdown-it'
import { WIDE } from './wide'
import { findEnd, findLaterEnd } from './openEnds'

interface Delimiters {
  open: string
  close: string
  /** Drawn large, on a line of its own. */
  display?: boolean
}

const blockFormulas: Delimiters[] = [
  { open: '\\[', close: '\\]' },
  { open: '$$', close: '$$' },
]
/** In this order, so that "$$" isn't taken for two empty formulas. */
const inlineFormulas: Delimiters[] = [
  { open: '\\[', close: '\\]' },
  { open: '\\(', close: '\\)' },
  { open: '$$', close: '$$', display: true },
  { open: '$', close: '$' },
]

/** Prices, not a formula: "票价$20，学生票$10". */
const isChineseText = (text: string): boolean => WIDE.test(text) && !/[\\^_{}]/.test(text)

function inlineFormula(state: StateInline, silent: boolean): boolean {
  if (silent || !/[\\$]/.test(state.src.charAt(state.pos))) return false
  for (const { open, close, display } of inlineFormulas) {
    if (!state.src.startsWith(open, state.pos)) continue
    const start = state.pos + open.length
    const end = findEnd(state.src, close, start)
    if (end <= start || end >= state.posMax) continue
    if (open === '$' && isChineseText(state.src.slice(start, end))) continue
    const token = state.push(display ? 'math_display' : 'math_inline', 'math', 0)
    token.content = state.src.slice(start, end)
    state.pos = end + close.length
    return true
  }
  return false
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
  const lines = state.getLines(start, line + 1, state.blkIndent, false).trim() // without the marks of a quote around it
  token.content = lines.slice(marks.open.length, -marks.close.length)
  token.map = [start, line + 1]
  state.line = line + 1
  return true
}

/**
 * Finds formulas between `$`, `$$`, `\(` and `\[`. Their markup is put in after the HTML has been cleaned, which would
 * take long for the many elements of a formula and tear some of them apart.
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
