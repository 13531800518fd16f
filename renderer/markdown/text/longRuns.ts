import type { MarkdownIt } from 'markdown-it'

/** So many characters without a space or a Chinese mark. Searching for a place to break them can take seconds. */
const LONG = 500
const LONG_RUN = new RegExp(`[^\\s，。、；：！？]{${LONG}}`, 'g')

/** Lets a line break somewhere in texts that have no place for it. */
export function breakLongRuns(markdown: MarkdownIt): void {
  const { escapeHtml } = markdown.utils
  markdown.renderer.rules.text = (tokens, index) => {
    const text = tokens[index]?.content ?? ''
    if (text.length < LONG) return escapeHtml(text)
    return escapeHtml(text.replace(LONG_RUN, '$&\0')).replaceAll('\0', '<wbr>') // the parser lets no "\0" through
  }
}
