import { escape as escapeHtml } from 'lodash-es'
import { findSpokenTags } from '../../../markdown'
import { isLinkAddress, isPictureAddress } from './addresses'
import type { KeptParts } from './KeptParts'
import { marksToHtml } from './marksToHtml'

/** Code between equal runs of backticks, or a run that has no partner. */
export const CODE_SPAN = '(?<ticks>`+)(?!`)(?<code>[^\\n]*?[^`\\n])\\k<ticks>(?!`)|`+'

/** Tags that the editor knows. Everything else that looks like one is text. */
const TAG = String.raw`<\/?(?:a|b|blockquote|br|code|del|div|em|h[1-6]|hr|i|img|li|mark|ol|p|pre|s|span|strong|sub|sup|table|tbody|td|th|thead|tr|u|ul)(?:\s+[\w-]+\s*=\s*(?:"[^"<>]*"|'[^'<>]*'|[^\s"'<>]+))*\s*\/?>`

const ESCAPE = /\\[!-/:-@[-`{-~]/

/** A formula keeps its backslashes and signs. Dollars and square brackets are one only around what looks like TeX. */
const formula = (open: string, close: string, inner: string, proof = ''): string =>
  `${open}(?=${proof}${inner}*?(?:\\\\[a-z]{2}|[_^]\\{))${inner}+${close}`
const FORMULA = [
  /\\\((?:[^\\`]|\\[^()])+\\\)/.source,
  formula(/\\\[/.source, /\\\]/.source, /(?:[^\\`]|\\[^[\]])/.source, '\\s|'),
  formula(/\$/.source, /\$/.source, /(?:[^\\`$]|\\[^$])/.source),
].join('|')

/** What stands in round brackets behind a link's text. It may hold pairs of them. */
const TARGET = /<[^<>\n]*>(?: "[^"\n]*")?|[^()\\\n]*(?:(?:\\.|\([^()\n]*\))[^()\\\n]*)*/.source
const BARE_ADDRESS = /https?:\/\/(?:[\w.~:/?#@!+,;=%-]|&(?!#?\w+;))*[a-z\d/]/.source

/** All that is read before the marks, from left to right: whichever begins first holds. */
const PIECE = new RegExp(
  [
    `(?<literal>${FORMULA}|<https?:[^\\s<>]*>)`,
    ESCAPE.source,
    CODE_SPAN,
    `(?<tag>${TAG})`,
    `(?<opening>!?\\[)`,
    `(?<closing>\\](?:\\((?<target>${TARGET})\\))?)`,
    BARE_ADDRESS,
    '<|&(?!#?\\w+;)',
  ].join('|'),
  'gi',
)

const SIGN = new RegExp(`${ESCAPE.source}|[<>"]|&(?!#?\\w+;)`, 'g')

/** A text without marks. Its entities and escaped signs are what they stand for. */
const plainHtml = (text: string): string => text.replace(SIGN, (sign) => escapeHtml(sign.at(-1)))

export const attributeOf = (tag: string, name: string): string | undefined =>
  new RegExp(`\\s${name}\\s*=\\s*(?:"([^"]*)"|'([^']*)'|([^\\s>]+))`, 'i').exec(tag)?.slice(1).join('')

/** The address and the attribute for the title, ready to stand in a tag. */
function readTarget(target: string): { address: string; title: string } {
  const text = target.trim()
  const quoted = /\s(?:"[^"]*"|'[^']*')$/.exec(text)
  const address = text
    .slice(0, quoted?.index)
    .trim()
    .replace(/^<(.*)>$/, '$1')
  return { address: plainHtml(address), title: quoted ? ` title="${plainHtml(quoted[0].slice(2, -1))}"` : '' }
}

/** The blanks that keep a backtick of the code apart from those around it are not part of the code. */
const codeHtml = (code: string): string =>
  `<code>${escapeHtml(/^ .* $/.test(code) && code.trim() ? code.slice(1, -1) : code)}</code>`

const tagHtml = (tag: string): string =>
  /^<img/i.test(tag) && !isPictureAddress(attributeOf(tag, 'src') ?? '') ? escapeHtml(tag) : tag

/**
 * The places of the tags of which a text speaks.
 * @param mayGoOn a tag that begins it may end further down
 */
export function spokenTagsIn(text: string, mayGoOn = false): Set<number> {
  const pieces: { at: number; text: string; isTag: boolean }[] = []
  let read = 0
  for (const { 0: piece, index, groups = {} } of text.matchAll(PIECE)) {
    if (index > read) pieces.push({ at: read, text: text.slice(read, index), isTag: false })
    pieces.push({ at: index, text: groups.tag ?? '', isTag: Boolean(groups.tag) })
    read = index + piece.length
  }
  pieces.push({ at: read, text: text.slice(read), isTag: false })
  return new Set(findSpokenTags(pieces, mayGoOn).map(({ at }) => at))
}

/**
 * The text of one block. A link or picture whose address the editor can't take stays the text that it is.
 * @param parts takes what the rules for marks must not touch
 * @param speaksOfTags a tag of which a sentence speaks is text
 */
export function inlineToHtml(text: string, parts: KeptParts, speaksOfTags = false): string {
  const spoken = speaksOfTags && text.includes('<') ? spokenTagsIn(text) : undefined
  const html: string[] = []
  /** Square brackets that are open: their places in `html`, and where their text begins. */
  let open: { at: number; from: number; isPicture: boolean }[] = []

  function close(target: string | undefined, end: number): boolean {
    const opening = open.pop()
    if (!opening || target === undefined) return false
    const { address, title } = readTarget(target)
    if (opening.isPicture && isPictureAddress(address)) {
      const alt = plainHtml(text.slice(opening.from, end))
      html.splice(opening.at, Infinity, parts.keep(`<img src="${address}" alt="${alt}"${title}>`))
      open = open.slice(-1).filter(({ isPicture }) => !isPicture) // only a link can stand around it
    } else if (!opening.isPicture && isLinkAddress(address)) {
      html[opening.at] = parts.keep(`<a href="${address}"${title}>`)
      html.push(parts.keep('</a>'))
      open = []
    } else return false
    return true
  }

  let read = 0
  for (const { 0: piece, index, groups = {} } of text.matchAll(PIECE)) {
    html.push(text.slice(read, index))
    read = index + piece.length
    if (groups.opening) {
      open.push({ at: html.length, from: read, isPicture: piece === '![' })
      html.push(piece)
    } else if (groups.closing) {
      if (!close(groups.target, index)) html.push(groups.target ? `](${parts.keep(plainHtml(groups.target))})` : piece)
    } else if (groups.code) html.push(parts.keep(codeHtml(groups.code)))
    else if (groups.tag) html.push(parts.keep(spoken?.has(index) ? escapeHtml(piece) : tagHtml(piece)))
    else html.push(parts.keep(groups.literal ? escapeHtml(piece) : plainHtml(piece)))
  }
  return marksToHtml(html.join('') + text.slice(read))
}
