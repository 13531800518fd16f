import { escapeHtml } from './escapeHtml'
import type { KeptParts } from './KeptParts'

/** Tags that the editor knows. Everything else that looks like one is text. */
const TAG =
  /<(?:\/?(?:a|b|blockquote|br|code|del|div|em|h[1-6]|hr|i|img|li|mark|ol|p|pre|s|span|strong|sub|sup|table|tbody|td|th|thead|tr|u|ul)(?:\s+[\w-]+\s*=\s*(?:"[^"<>]*"|'[^'<>]*'|[^\s"'<>]+))*\s*\/?>)/gi

const ADDRESS = String.raw`\(\s*((?:[^()\n]|\([^()\n]*\))*?)(?:\s+"([^"\n]*)")?\s*\)`
const IMAGE = new RegExp(String.raw`!\[([^\]\n]*)\]${ADDRESS}`, 'g')
const LINK = new RegExp(String.raw`\[([^\]\n]+)\]${ADDRESS}`, 'g')

/** Marks between Chinese characters count, those inside of Latin words don't. Marks of the other length may stand inside. */
function emphasis(sign: string): [form: RegExp, html: string][] {
  const other = `[^${sign}\\n]`
  const one = `\\${sign}`
  const two = one + one
  const form = (marks: string, inner: string): RegExp =>
    new RegExp(`(?<![\\w${sign}])${marks}(?!\\s)(${inner})${marks}(?![\\w${sign}])`, 'g')
  return [
    [form(one + two, `${other}+?`), '<strong><em>$1</em></strong>'],
    [form(one, `(?:${other}|${two}${other}+${two})+?`), '<em>$1</em>'],
    [form(two, `(?:${other}|${one}${other}+${one})+?`), '<strong>$1</strong>'],
    [form(one, `${other}+?`), '<em>$1</em>'],
  ]
}
const marks = ['*', '_'].flatMap(emphasis)

/** @param parts takes what later rules must not touch */
export function inlineToHtml(text: string, parts: KeptParts): string {
  const attribute = (name: string, value = ''): string => (value ? ` ${name}="${escapeHtml(value)}"` : '')
  let html = text
    .replace(IMAGE, (_all, alt: string, address: string, title?: string) =>
      parts.keep(`<img src="${escapeHtml(address)}" alt="${escapeHtml(alt)}"${attribute('title', title)}>`),
    )
    .replace(LINK, (_all, label: string, address: string) => {
      return `${parts.keep(`<a href="${escapeHtml(address)}">`)}${label}${parts.keep('</a>')}`
    })
    .replace(TAG, (tag) => parts.keep(tag))
    .replaceAll('<', '&lt;')
  for (const [form, marked] of marks) html = html.replace(form, marked)
  return html
    .replace(/~~([^~\n]+)~~/g, '<del>$1</del>')
    .replace(/==([^=\n]+)==/g, '<mark>$1</mark>')
    .replace(/\[(\^[^^<>\n]+\^)\]/g, '$1')
    .replace(/\^([^^<>\n]+)\^(\^?)/g, (_all, inner: string, next: string) => {
      // between two of them stands a sign without width, else the cursor couldn't come between
      return `<sup data-superscript-notation="true">${inner}</sup>${next && `\u200B${next}`}`
    })
}
