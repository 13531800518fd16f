import type { MarkdownIt, Token } from 'markdown-it'
import { changeBlockRule, lineAt } from './blockRules'

const ADDRESS = /^(?:https?:|mailto:|tel:|data:image\/)/i
/** A place in the text, or a file beside it. */
const FILE = new RegExp(
  `^(?:\\.{0,2}/|#)[^/]|^(?:authors|changelog|contributing|copying|history|licen[cs]e|notice|readme|security)$|` +
    `\\.(?:c|cpp|css|csv|docx?|gif|go|h|html?|java|jpe?g|jsx?|json|markdown|md|pdf|png|pptx?|py|rs|sh|svg|toml|tsx?|txt|` +
    `webp|xlsx?|xml|ya?ml)(?:[?#].*)?$`,
  'i',
)
/** "docs/guide", and "#" where an address is still missing. Links are encoded by now. */
const FOLDER = /^(?:[\w.%-]+\/[\w.%/-]*|#)$/
/** "[//]: # (a remark)", "[comment]: <> (a remark)" */
const REMARK = /^#?$/
const NUMBER_BEFORE_NUMBER = /\[(\d+)\](?=\[\d+\])/y
const REMARK_LINE = /^\[[^\]]*\]:\s*(?:#|<>)(?:\s|$)/

/** Leaves in the text what only looks like a link or its target: "[Cu(NH3)4](OH)2", "[答案]: C", "[^1]: source". */
export function addresses(markdown: MarkdownIt): void {
  const isHarmless = markdown.validateLink.bind(markdown)
  const encode = markdown.normalizeLink.bind(markdown)
  markdown.normalizeLink = (address) => encode(address.replace(/^www\.(?=[^.])/i, 'https://$&'))
  let others = FOLDER
  markdown.validateLink = (address) => isHarmless(address) && [ADDRESS, FILE, others].some((kind) => kind.test(address))

  changeBlockRule(markdown, 'reference', (reference) => (state, start, end, silent) => {
    if (lineAt(state, start).startsWith('[^')) return false
    others = REMARK
    try {
      if (!reference(state, start, end, silent)) return false
    } finally {
      others = FOLDER
    }
    const target = state.tokens.at(-1)
    if (!silent && target) target.content = state.getLines(start, state.line, state.blkIndent, false).trim()
    return true
  })
  // else "[1][2]" would be one link, from the first word to the second target
  markdown.inline.ruler.before('link', 'source_numbers', (state, silent) => {
    NUMBER_BEFORE_NUMBER.lastIndex = state.pos
    const [found, number = ''] = NUMBER_BEFORE_NUMBER.exec(state.src) ?? []
    if (!found || state.pos + found.length > state.posMax) return false
    const target = silent ? undefined : state.env.references?.[number]
    if (target) {
      const { href, title } = target
      state.push('link_open', 'a', 1).attrs = title
        ? [
            ['href', href],
            ['title', title],
          ]
        : [['href', href]]
      state.push('text', '', 0).content = number
      state.push('link_close', 'a', -1)
    } else if (!silent) state.pending += found
    state.pos += found.length
    return true
  })
  const { escapeHtml } = markdown.utils
  markdown.renderer.rules.reference_definition = (tokens, index) => {
    const { content = '', meta } = tokens[index] ?? {}
    return meta?.isUnused && !REMARK_LINE.test(content)
      ? `<p>${escapeHtml(content).replaceAll('\n', '<br>')}</p>\n`
      : ''
  }
}

/** "1", "2, 3"; longer ones are years or versions */
const SOURCES = /^\d{1,3}(?:[\s,，–-]+\d{1,3})*$/

/** A link of figures alone keeps its brackets: "450[1]" is another number without them. */
export function keepBrackets(tokens: readonly Token[]): void {
  for (const [index, { type, markup }] of tokens.entries()) {
    const [before, text, end] = [tokens[index - 1], tokens[index + 1], tokens[index + 2]]
    if (type !== 'link_open' || markup === 'autolink' || text?.type !== 'text' || end?.type !== 'link_close') continue
    const isBehindNumber = before?.type === 'text' && /\d$/.test(before.content) && /^\d/.test(text.content)
    if (isBehindNumber || SOURCES.test(text.content)) text.content = `[${text.content}]`
  }
}
