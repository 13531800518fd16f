import type { MarkdownIt } from 'markdown-it'

/** Marks the place of a code block; its header and colours are put in after the HTML has been cleaned. */
export function codeBlocks(markdown: MarkdownIt): void {
  const { escapeHtml, unescapeAll } = markdown.utils
  markdown.renderer.rules.fence = (tokens, index) => {
    const { content = '', info = '', meta } = tokens[index] ?? {}
    const language = escapeHtml(unescapeAll(info).trim().split(/\s/)[0] ?? '')
    return `<pre data-code="${language}"${meta?.growing ? ' data-growing="true"' : ''}>${escapeHtml(content)}</pre>\n`
  }
}
