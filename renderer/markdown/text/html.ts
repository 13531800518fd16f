import type { Env, MarkdownIt, StateBlock } from 'markdown-it'
import { allowedTags, blockTags, documentTags, isAllowedAttribute } from './allowedHtml'
import { lineAt } from './blockRules'
import { findLaterEnd } from './openEnds'
import { rulesOf } from './rules'
import { isExplained } from './spokenTags'

const ATTRIBUTE = /\s+([a-z_:][\w.:-]*)(?:\s*=\s*("[^"]*"|'[^']*'|[^\s"'=<>`]+))?/gi
const TAG = /<(\/?)([a-z][\w-]*)((?:\s+[a-z_:][\w.:-]*(?:\s*=\s*(?:"[^"]*"|'[^']*'|[^\s"'=<>`]+))?)*)\s*(\/?)>/i
const TAG_HERE = new RegExp(TAG.source, 'iy')
/** Bounded, since a text full of beginnings would be searched to its end for each of them. */
const COMMENT = /<!--[^]{0,2000}?-->/
const COMMENT_HERE = new RegExp(COMMENT.source, 'y')
const TAG_OR_COMMENT = new RegExp(`${COMMENT.source}|${TAG.source}|<`, 'gi')
const LINE_START = /^<\/?([a-z][\w-]*)(?=[\s/>]|$)/i
const WHOLE_LINE = new RegExp(`^${TAG.source}\\s*$`, 'i')

const isAllowed = (tag: string, env: Env): boolean =>
  rulesOf(env).anyHtml === true || allowedTags.has(tag.toLowerCase())

/** Keeps the allowed tags with their allowed attributes; what is left of "<" is text. */
export function filterHtml(html: string, env: Env): string {
  const { anyHtml } = rulesOf(env)
  return html.replace(TAG_OR_COMMENT, (found: string, end?: string, name?: string, attributes = '', empty = '') => {
    if (found.startsWith('<!--')) return ''
    if (!name || !isAllowed(name, env)) return found.replaceAll('<', '&lt;')
    if (end || anyHtml) return found
    const tag = name.toLowerCase()
    const kept = Array.from(attributes.matchAll(ATTRIBUTE), ([written, attribute = '']) =>
      isAllowedAttribute(tag, attribute.toLowerCase()) ? written : '',
    )
    return `<${tag}${kept.join('')}${empty}>`
  })
}

/** Their content is no Markdown and may hold empty lines. */
const RAW = /^(?:pre|script|style|textarea)$/

/** What ends the HTML that a line begins: a text inside a line, or "" for the next empty line. */
function endOfHtml(line: string, env: Env): { end: string; interrupts: boolean } | undefined {
  if (line.startsWith('<!--')) return { end: '-->', interrupts: true }
  const tag = LINE_START.exec(line)?.[1]?.toLowerCase()
  if (!tag || !isAllowed(tag, env)) return undefined
  if (RAW.test(tag)) return { end: `</${tag}>`, interrupts: true }
  if (blockTags.has(tag)) return { end: '', interrupts: true }
  return WHOLE_LINE.test(line) ? { end: '', interrupts: false } : undefined
}

/** "- <ul> a list": what follows in its point could end it. */
function isAlone(state: StateBlock, start: number, after: string): boolean {
  if (state.blkIndent === 0 || !/^\s+\S/.test(after) || after.includes('</')) return false
  const next = state.skipEmptyLines(start + 1)
  return next >= state.lineMax || (state.sCount[next] ?? 0) < state.blkIndent
}

function htmlBlock(state: StateBlock, start: number, end: number, silent: boolean): boolean {
  const indent = (line: number): number => (state.sCount[line] ?? 0) - state.blkIndent
  const first = lineAt(state, start)
  const html = first.startsWith('<') && indent(start) < 4 ? endOfHtml(first, state.env) : undefined
  if (!html) return false
  const after = first.slice(first.indexOf('>') + 1)
  const isComment = html.end === '-->'
  if (!isComment && (isExplained(after) || isAlone(state, start, after))) return false
  if (silent) return html.interrupts

  const begin = (state.bMarks[start] ?? 0) + (state.tShift[start] ?? 0)
  if (isComment && findLaterEnd(state.src, '-->', begin, { env: state.env, line: start }) < 0) return false

  let next = start
  let hasEnd = false
  for (; next < end && !hasEnd; next++) {
    const line = lineAt(state, next)
    if (html.end ? line && indent(next) < 0 : !line) break
    hasEnd = html.end !== '' && line.toLowerCase().includes(html.end)
  }
  if (isComment && !hasEnd) return false // would hide all the rest
  state.line = next
  const token = state.push('html_block', '', 0)
  token.map = [start, next]
  token.content = filterHtml(state.getLines(start, next, state.blkIndent, true), state.env)
  return true
}

/** Lets through only the HTML that answers may contain; a tag that isn't known is text like any other. */
export function allowedHtmlOnly(markdown: MarkdownIt): void {
  markdown.block.ruler.at('html_block', htmlBlock, { alt: ['paragraph', 'reference', 'blockquote'] })
  markdown.inline.ruler.at('html_inline', (state, silent) => {
    if (state.src[state.pos] !== '<') return false
    const pattern = state.src.startsWith('<!--', state.pos) ? COMMENT_HERE : TAG_HERE
    pattern.lastIndex = state.pos
    const [found, , tag = ''] = pattern.exec(state.src) ?? []
    if (!found || (tag && (documentTags.has(tag.toLowerCase()) || !isAllowed(tag, state.env)))) return false
    if (!silent)
      Object.assign(state.push('html_inline', '', 0), { content: filterHtml(found, state.env), markup: found })
    state.pos += found.length
    return true
  })
}
