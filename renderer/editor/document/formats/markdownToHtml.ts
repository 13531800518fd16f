import { escape as escapeHtml } from 'lodash-es'
import { isLinkAddress } from './addresses'
import { codeBeforeClosing, openingFence } from './fences'
import { attributeOf, CODE_SPAN, inlineToHtml, spokenTagsIn } from './inlineToHtml'
import { KeptParts } from './KeptParts'
import { SEAM } from './markdownParts'
import { beginsTable, isMarkdownTableRow, tableToHtml } from './tables'

export interface MarkdownOptions {
  /** A line break in the text stays one. Otherwise it is a space. */
  breaks?: boolean
  /** A tag of which a sentence speaks is text, as in answers. What the editor has written itself speaks of none. */
  speaksOfTags?: boolean
  bulletListMarker?: string
}

/** The HTML that the editor reads. Half-written marks, and all else that it doesn't understand, stay the text that they are. */
export function markdownToHtml(markdown: string | null | undefined, options: MarkdownOptions = {}): string {
  if (!markdown) return ''
  const parts = new KeptParts()
  const lines = parts.keepOwnSigns(markdown).split(/\r\n?|\n/)
  return showAddresses(parts.putBack(new Blocks(parts, options).read(lines)))
}

const LINK = /(<a\s[^<>]*>)([^]*?)(?:<\/a>|(?=<a\s)|$)/gi

/** In the editor only words can be a link. The address of a linked picture, or one that no link may have, follows as text. */
const showAddresses = (html: string): string =>
  html.replace(LINK, (link, tag: string, content: string) => {
    const address = attributeOf(tag, 'href')
    if (!address) return link
    if (!isLinkAddress(address)) return `${content}(${address})`
    return content.replace(/<[^<>]*>/g, '').trim() ? link : `${content}${tag}${address}</a>`
  })

const HEADING = /^(#{1,6})\s+(\S.*)$/s
/** A longer line of underscores is there to be written on. */
const RULE = /^(?:---+|\*\*\*+|\* \* \*|___)\s*$/
const QUOTE = /^ {0,3}> ?/
const ITEM = /^(?!\* \* \*\s*$)([ \t]*(?:[-*+]|(\d{1,9})[.)])[ \t])(.*)$/s
/** A link around a picture may have lines of its own, too. */
const BLOCK_TAG =
  /^\s*<(?:\/?(?:h[1-6]|div|p|ul|ol|li|blockquote|pre|table|thead|tbody|tr|td|th|hr|img)[\s/>]|\/?a\b[^<>]*>\s*$)/i
const INDENTED = /^(?: {4}|\t)/

/** Chinese paragraphs are often indented, too, and so are the lines of HTML. They are no code. */
const beginsIndentedCode = (line: string, last = ''): boolean =>
  INDENTED.test(line) && (!last.trim() || HEADING.test(last)) && !/\p{Script=Han}/u.test(line)

/** Answers often go on in the line of a picture. */
const BLOCK_AFTER_LINK = new RegExp(
  String.raw`\\.|${CODE_SPAN}|(?<link>!\[[^[\]\\]*\]\((?:https?|data):[^()]*\)[ \t]*|\[[^[\]\\]+\]\(https?:[^()]*\)(?!\*))(?=(?:#{1,6}|[-*+>]|\d+\.)[ \t]+\S)`,
  'g',
)

function splitAfterLinks(line: string): string[] {
  if (!line.includes('](') || line.includes('|') || QUOTE.test(line.trim()) || INDENTED.test(line)) return [line]
  return line
    .replace(BLOCK_AFTER_LINK, (found, _ticks, _code, link?: string) => (link ? `${link}\n` : found))
    .split('\n')
}

/** Quotes and lists that lie deeper than this stay text. */
const DEEPEST = 32

const indentOf = (line: string): number => /^[ \t]*/.exec(line)![0].replaceAll('\t', '    ').length
/** Two blanks are one level of a list. */
const levelOf = (line: string): number => Math.floor(indentOf(line) / 2)

/** Takes up to `width` blanks off the beginning; a tab counts four. */
function outdent(line: string, width: number): string {
  let at = 0
  for (let taken = 0; taken < width && /[ \t]/.test(line[at] ?? ''); at++) taken += line[at] === '\t' ? 4 : 1
  return line.slice(at)
}

const FORMULA = /^[ \t]*(?:(?:[-*+]|\d{1,9}[.)])[ \t]+)?(\$\$(?!\$)|\\\[)/
const LONGEST_FORMULA = 100

/** A formula becomes one line. Its own may begin with a minus, which is no point. */
function joinFormulas(lines: readonly string[]): string[] {
  const joined: string[] = []
  for (let at = 0; at < lines.length;) {
    const start = at++
    const [opening = '', mark] = FORMULA.exec(lines[start]!) ?? []
    const close = mark === '$$' ? mark : '\\]'
    if (mark && !lines[start]!.includes(close, opening.length)) {
      let end = at
      while (lines[end]?.trim() && !lines[end]!.trim().endsWith(close) && end - start < LONGEST_FORMULA) end++
      if (lines[end]?.trim().endsWith(close)) at = end + 1
    }
    joined.push([lines[start]!, ...lines.slice(start + 1, at).map((line) => line.trim())].join(' '))
  }
  return joined
}

function codeToHtml(lines: readonly string[], language = ''): string {
  const name = language && ` class="language-${escapeHtml(language)}"`
  return `<pre><code${name}>${escapeHtml(lines.join('\n')).replaceAll('\n', '&#10;')}</code></pre>`
}

/** The index behind the lines that belong together from `start` on. Blank lines belong to them if more follows. */
function endOf(lines: readonly string[], start: number, belongs: (line: string) => boolean): number {
  let end = start + 1
  for (let at = end; at < lines.length; at++) {
    if (!lines[at]!.trim()) continue
    if (!belongs(lines[at]!)) break
    end = at + 1
  }
  return end
}

class Blocks {
  constructor(
    private readonly parts: KeptParts,
    private readonly options: MarkdownOptions,
  ) {}

  read(source: readonly string[], depth = 0): string {
    if (depth > DEEPEST) return this.paragraph(source)
    const lines = joinFormulas(this.keepFences(source).flatMap(splitAfterLinks))
    const blocks: string[] = []
    for (let at = 0; at < lines.length;) {
      const line = lines[at]!
      const start = at++
      const take = (belongs: (line: string) => boolean): string[] => {
        while (at < lines.length && belongs(lines[at]!)) at++
        return lines.slice(start, at)
      }
      if (!line.trim() || line.trim() === SEAM) continue
      const [, marks, title = ''] = HEADING.exec(line) ?? []
      if (marks) blocks.push(`<h${marks.length}>${this.inline(title.trim())}</h${marks.length}>`)
      else if (RULE.test(line)) blocks.push('<hr>')
      else if (this.parts.isBlock(line)) blocks.push(line.trim())
      else if (QUOTE.test(line)) {
        const quoted = take((next) => QUOTE.test(next)).map((next) => next.replace(QUOTE, ''))
        blocks.push(`<blockquote>${this.read(quoted, depth + 1)}</blockquote>`)
      } else if (ITEM.test(line)) {
        at = endOf(lines, start, (next) => ITEM.test(next) || levelOf(next) > 0)
        blocks.push(this.lists(lines.slice(start, at), depth))
      } else if (beginsTable(line, lines[at])) {
        const isRow = isMarkdownTableRow(line) ? isMarkdownTableRow : (next: string) => next.includes('|')
        at++
        blocks.push(tableToHtml(take(isRow), this.inline))
      } else if (beginsIndentedCode(line, lines[start - 1])) {
        at = endOf(lines, start, (next) => INDENTED.test(next) && !this.holdsBlock(next))
        blocks.push(codeToHtml(lines.slice(start, at).map((next) => outdent(next, 4))))
      } else if (this.beginsHtml(line)) blocks.push(inlineToHtml(line.trim(), this.parts))
      else blocks.push(this.paragraph(take((next) => !this.beginsBlock(next, lines[at + 1]))))
    }
    return blocks.join('\n')
  }

  /** Makes each fenced block one line. Its end may be missing. */
  private keepFences(lines: readonly string[]): string[] {
    const kept: string[] = []
    for (let at = 0; at < lines.length;) {
      const line = lines[at++]!
      const fence = at < lines.length ? openingFence(line) : undefined
      if (!fence) {
        kept.push(line)
        continue
      }
      const code: string[] = []
      for (let last; last === undefined && at < lines.length; at++) {
        last = codeBeforeClosing(lines[at]!, fence)
        // inside a list, code is indented with its fence
        if (last !== '') code.push(outdent(last ?? lines[at]!, fence.before.replaceAll('\t', '    ').length))
      }
      const [language, ...words] = fence.info.split(/\s+/)
      const caption = words.length > 0 ? `<p>${escapeHtml(words.join(' '))}</p>` : ''
      kept.push(fence.before + this.parts.keep(caption + codeToHtml(code, language), 'block'))
    }
    return kept
  }

  private holdsBlock(line: string): boolean {
    return this.parts.isBlock(ITEM.exec(line)?.[3] ?? line)
  }

  private beginsBlock(line: string, next: string | undefined): boolean {
    return (
      [HEADING, RULE, QUOTE, ITEM].some((form) => form.test(line)) ||
      this.beginsHtml(line) ||
      !line.trim() ||
      this.parts.isBlock(line) ||
      beginsTable(line, next)
    )
  }

  private beginsHtml(line: string): boolean {
    return BLOCK_TAG.test(line) && !(this.options.speaksOfTags && spokenTagsIn(line.trim(), true).has(0))
  }

  private readonly inline = (text: string): string => inlineToHtml(text, this.parts, this.options.speaksOfTags)

  private paragraph(lines: readonly string[]): string {
    // a link may begin in one line and end in another
    const html = this.inline(lines.map((line) => line.trim()).join('\n'))
    return `<p>${html.replaceAll('\n', this.options.breaks ? '<br>' : ' ')}</p>`
  }

  /** Items that follow each other. Where their kind changes or their numbers jump, another list begins. */
  private lists(lines: readonly string[], depth: number): string {
    const lists: List[] = []
    for (let at = 0, end = 0; at < lines.length; at = end) {
      const line = lines[at]!
      const [, mark = '', digits, text = ''] = ITEM.exec(line)!
      const level = levelOf(line)
      end = at + 1
      while (end < lines.length && !(ITEM.test(lines[end]!) && levelOf(lines[end]!) <= level)) end++
      const number = digits === undefined ? undefined : Number(digits)
      const sign = number === undefined ? '' : mark.trim().slice(-1)
      if (!goesOn(lists.at(-1), number, sign)) lists.push({ start: number, sign, items: [] })
      lists.at(-1)!.items.push(this.item(text, lines.slice(at + 1, end), mark.replaceAll('\t', '    ').length, depth))
    }
    return lists
      .map(({ start, items }) =>
        start === undefined
          ? `<ul>${items.join('')}</ul>`
          : `<ol${start === 1 ? '' : ` start="${start}"`}>${items.join('')}</ol>`,
      )
      .join('')
  }

  /** The editor's items begin with a paragraph, be it empty. What is indented under it is read as a text of its own. */
  private item(text: string, under: readonly string[], markWidth: number, depth: number): string {
    const width = under.reduce((least, line) => (line.trim() ? Math.min(least, indentOf(line)) : least), markWidth)
    const lines = [text, ...under.map((line) => outdent(line, width))]
    let end = this.parts.isBlock(text) ? 0 : 1
    while (end < lines.length && !this.beginsBlock(lines[end]!, lines[end + 1])) end++
    return `<li>${this.paragraph(lines.slice(0, end))}${this.read(lines.slice(end), depth + 1)}</li>`
  }
}

interface List {
  start?: number
  /** Behind its numbers: "1." and "1)" are counted apart. */
  sign: string
  items: string[]
}

/** Some write "1." before every item, and leave the counting to the reader. */
function goesOn(list: List | undefined, number: number | undefined, sign: string): boolean {
  if (list?.sign !== sign) return false
  const { start = 0, items } = list
  return number === undefined || number === start + items.length || (number === 1 && start === 1)
}
