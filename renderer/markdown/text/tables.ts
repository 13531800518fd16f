import type { MarkdownIt } from 'markdown-it'

/** A wide table scrolls inside its own box instead of widening the answer. */
export function scrollingTables(markdown: MarkdownIt): void {
  const { rules } = markdown.renderer
  rules.table_open = (tokens, index, options, _env, renderer) =>
    `<div class="table-scroll">${renderer.renderToken(tokens, index, options)}`
  rules.table_close = () => '</table></div>\n'
}
