import type { MarkdownIt, StateBlock } from 'markdown-it'
import { changeBlockRule, lineAt, signAt } from './blockRules'
import { rulesOf } from './rules'

const NUMBER = /^[\d.,\s]+$/
/** "+ 35 apples", "- 35" */
const SUMMAND = /^(?:\+ *\d.*|[-*×÷−x] *[\d.,]+\s*(?:=.*)?)$/
/** "* * * * * /usr/bin/backup.sh": when a program runs */
const SCHEDULE = /^\*(?: [\d*/,-]+){4}(?:\s|$)/

const LIST_SIGN = /[-+*\d]/

const isSummand = (line: string, above: string): boolean =>
  SUMMAND.test(line) && (NUMBER.test(above) || SUMMAND.test(above))

/** Whether the mark of a point stands before the text of this line. */
function beginsPoint(state: StateBlock, line: number): boolean {
  const begin = state.bMarks[line] ?? 0
  return /\S/.test(state.src.slice(begin, begin + (state.tShift[line] ?? 0)))
}

/** Whether a line goes on with the sum in the paragraph above it. */
const goesOn = (state: StateBlock, line: number): boolean =>
  (state.sCount[line] ?? 0) >= state.blkIndent &&
  !beginsPoint(state, line - 1) &&
  isSummand(lineAt(state, line), lineAt(state, line - 1))

/** A quote that begins with the number of a point or with a year: ">1. 甲", ">2024年" */
const QUOTED_NUMBER = /^>\s*(?:\d{1,9}[.)](?:\s|$)|\d{4}\s*年)/
/** ">60" and ">=60", at the beginning of a point also "> 60" */
const isComparison = (state: StateBlock, line: number): boolean =>
  (beginsPoint(state, line) ? /^>(?:=|\s*[\d.])/ : /^>[=\d.]/).test(lineAt(state, line)) &&
  !QUOTED_NUMBER.test(lineAt(state, line))

/** Letters are indented like this. In code a sign stands before the first Chinese words: "print('你好')", "-- 查询". */
const INDENTED_WORDS = /^(?!--)[^a-z#/<`]*(?:[a-z][\w\P{ASCII} .-]*)?\p{Script=Han}/iu

/**
 * Lines that begin like a point or a quote, or look like an underline, but calculate: their signs would vanish. And lines of
 * a letter, which aren't code.
 */
export function plainLines(markdown: MarkdownIt): void {
  // asked silently, a rule tells whether its line ends the paragraph above
  changeBlockRule(markdown, 'list', (list) => (state, line, end, silent) => {
    if (!LIST_SIGN.test(signAt(state, line))) return false
    const isText = SCHEDULE.test(lineAt(state, line)) || (silent && goesOn(state, line))
    return !isText && list(state, line, end, silent)
  })
  changeBlockRule(
    markdown,
    'blockquote',
    (quote) =>
      (state, line, ...rest) =>
        signAt(state, line) === '>' && !isComparison(state, line) && quote(state, line, ...rest),
  )
  changeBlockRule(markdown, 'code', (code) => (state, line, ...rest) => {
    if ((state.sCount[line] ?? 0) - state.blkIndent < 4) return false
    const isLetter = !rulesOf(state.env).isFile && INDENTED_WORDS.test(lineAt(state, line))
    return !isLetter && code(state, line, ...rest)
  })
  changeBlockRule(markdown, 'lheading', (heading) => (state, start, ...rest) => {
    const before = state.tokens.length
    if (!heading(state, start, ...rest)) return false
    const [above = '', last = ''] = (state.tokens[before + 1]?.content ?? '').split('\n').slice(-2)
    if (lineAt(state, state.line - 1).trim().length > 1 && !isSummand(last, above)) return true
    state.tokens.length = before
    state.line = start
    return false
  })
}
