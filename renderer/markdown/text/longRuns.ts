import type { MarkdownIt } from 'markdown-it'

/**
 * So many characters without a space or a Chinese mark, or such marks alone, before which no line ends. Searching for a place
 * to break them can take seconds.
 */
const LONG = 500
const LONG_RUN = new RegExp(`[^\\s，。、；：！？]{${LONG}}|[\\u3000-\\u303f\\uff00-\\uffef]{${LONG}}`, 'g')

/** Lets a line break somewhere in texts that have no place for it. */
export function breakLongRuns(markdown: MarkdownIt): void {
  const { escapeHtml } = markdown.utils
  const toHtml = (text: string): string => {
    if (text.length < LONG) return escapeHtml(text)
    return escapeHtml(text.replace(LONG_RUN, '$&\0')).replaceAll('\0', '<wbr>') // the parser lets no "\0" through
  }
  const { rules } = markdown.renderer
  rules.text = (tokens, index) => toHtml(tokens[index]?.content ?? '')
  rules.code_inline = (tokens, index) => `<code>${toHtml(tokens[index]?.content ?? '')}</code>`
}
