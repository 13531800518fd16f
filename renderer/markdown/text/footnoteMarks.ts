/*
 * Turns marks such as "[^3^]" within a line into spans that carry a source's index. The inline
 * rule picks one of three patterns by the rules in the parser's env and keeps the index as its
 * token's content. The renderer reads the same env again to decide whether the span is a button.
 */
import type { MarkdownIt } from 'markdown-it'
import { rulesOf } from './rules'

const ORDINARY = /\[\^([^\]]{1,5})\^\]/y
const PLAIN = /\[\^(\d+)\^\]/y
/**
 * The second "^" may be missing: "[^12]" counts like "[^12^]", but four figures don't.
 */
const DEEP_REPORT = /\[\^(\d{1,3})\^?\]/y

/** The index of the footnote mark at this place of an ordinary answer, such as "1.2" in "[^1.2^]". */
export function matchCustomFootnote(text: string, at: number): { index: string; length: number } | undefined {
  return matchMark(ORDINARY, text, at)
}

export const matchPlainMark = (text: string, at: number) => matchMark(PLAIN, text, at)

export function matchDeepReportFootnote(text: string, at: number): { index: string; length: number } | undefined {
  return matchMark(DEEP_REPORT, text, at)
}

function matchMark(mark: RegExp, text: string, at: number): { index: string; length: number } | undefined {
  // The shared patterns are sticky and match at lastIndex alone, so it is set before each search.
  mark.lastIndex = at
  const found = mark.exec(text)
  return found ? { index: (found[1] ?? '').replaceAll('^', ''), length: found[0].length } : undefined
}

/** Marks that point at the sources of an answer. The source handler finds them by class and index. */
export function footnoteMarks(markdown: MarkdownIt): void {
  markdown.inline.ruler.before('emphasis', 'custom_footnote', (state, silent) => {
    if (state.src[state.pos] !== '[') return false
    const { deepReport, plainMarks } = rulesOf(state.env)
    const match = plainMarks ? matchPlainMark : deepReport ? matchDeepReportFootnote : matchCustomFootnote
    const found = match(state.src, state.pos)
    // The pattern sees the whole source, so a mark reaching past posMax must be refused here.
    if (!found || state.pos + found.length > state.posMax) return false
    if (!silent) state.push('custom_footnote', 'span', 0).content = found.index
    state.pos += found.length
    return true
  })
  const { escapeHtml } = markdown.utils
  markdown.renderer.rules.custom_footnote = (tokens, index, _options, env) => {
    const mark = escapeHtml(tokens[index]?.content ?? '')
    if (rulesOf(env).plainMarks) return `<span class="custom-footnote">${mark}</span>`
    // "1.2" is shown as "1", while data-index keeps it whole.
    return `<span class="custom-footnote" role="button" tabindex="0" data-index="${mark}">${mark.split('.')[0]}</span>`
  }
}
