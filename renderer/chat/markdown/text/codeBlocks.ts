/*
 * Replaces the renderer's rule for fenced code, so that a fence becomes a header over an escaped
 * code box. The box carries its language and whether it is still growing as data attributes, and
 * fillPlaces later finds it by its inner-code class and reads both.
 */
import type { MarkdownIt } from 'markdown-it'
import { persistedLocale } from '../../../shell/texts/locale'
import { localeConfig } from '../../../shell/texts'
import { isKnownLanguage } from '../drawing/colours'

/** A fenced block by its language word. The colours are put in after the HTML has been cleaned. */
export function codeBlocks(markdown: MarkdownIt): void {
  const { escapeHtml, unescapeAll } = markdown.utils
  const copy = localeConfig[persistedLocale].copyCode
  markdown.renderer.rules.fence = (tokens, index) => {
    const { content = '', info = '', meta } = tokens[index] ?? {}
    // An info word such as "ts title=a" gives "ts". A word that isKnownLanguage refuses becomes
    // empty, so the header names no language.
    const word = unescapeAll(info).trim().split(/\s/)[0] ?? ''
    const language = isKnownLanguage(word) ? escapeHtml(word) : ''
    const header = `<span>${language}</span><span class="code-block-header__copy" role="button" tabindex="0">${copy}</span>`
    return `<pre class="code-block-wrapper"><code class="hljs code-block-body ${language}"><div class="code-block-header">${header}</div>${codeBox(escapeHtml(content), language, Boolean(meta?.growing))}</code></pre>\n`
  }
}

/** @param code escaped */
export const codeBox = (code: string, language: string, growing = false): string =>
  `<div class="inner-code" data-language="${language}"${growing ? ' data-growing="true"' : ''}>${code}</div>`
