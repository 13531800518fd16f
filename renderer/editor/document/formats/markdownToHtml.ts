import { inlineToHtml } from './inlineToHtml'
import { KeptParts } from './KeptParts'
import { escapeHtml } from './escapeHtml'

export interface MarkdownOptions {
  /** A line break in the text stays one. Otherwise it is a space. */
  breaks?: boolean
  bulletListMarker?: string
}

/** The HTML that the editor reads. Half-written marks stay the text that they are. */
export function markdownToHtml(markdown: string | null | undefined, options: MarkdownOptions = {}): string {
  if (!markdown) return ''
  const parts = new KeptParts()
  const source = keepFences(markdown.replace(/\r\n?/g, '\n'), parts)
  const text = keepInlineCode(source.replace(ROW_WITH_SIGN, keepCellSigns), parts)
  const lines = text.replace(BLOCK_AFTER_LINK, '$1\n').split('\n')
  return parts.putBack(new Blocks(parts, options).read(lines)).replaceAll(CELL_SIGN, '|')
}

/** Stands for a "|" inside of a cell, in code, too. */
const CELL_SIGN = '\uE002'
const ROW_WITH_SIGN = /^[ \t]*\|.*\\\|.*$/gm
const keepCellSigns = (row: string): string => row.replaceAll('\\|', CELL_SIGN)

/** Three or more backticks or tildes with any name; the end may stand behind the last line of code, or be missing. */
const FENCE = /^([ \t]*)(`{3,}|~{3,})([^`\n]*)\n([^]*?)(?:\n?[ \t]*\2[`~]*[ \t]*$|(?![^]))/gm

function keepFences(text: string, parts: KeptParts): string {
  return text.replace(FENCE, (_all, indent: string, _marks, info: string, code: string) => {
    const language = info.trim().split(/\s/)[0]
    const name = language ? ` class="language-${escapeHtml(language)}"` : ''
    const lines = escapeHtml(withoutIndent(code, indent)).replaceAll('\n', '&#10;')
    return indent + parts.keep(`<pre><code${name}>${lines}</code></pre>`, 'block')
  })
}

/** Inside a list, code is indented with its fence. */
const withoutIndent = (code: string, indent: string): string =>
  indent ? code.replace(new RegExp(`^[ \\t]{1,${indent.length}}`, 'gm'), '') : code

const keepInlineCode = (text: string, parts: KeptParts): string =>
  text.replace(/(?<!`)(`+)(?!`)([^\n]*?[^`\n])\1(?!`)/g, (_all, _marks, code: string) => {
    const inner = /^ .*` $|^ `.* $/.test(code) ? code.slice(1, -1) : code
    return parts.keep(`<code>${escapeHtml(inner)}</code>`)
  })

/** Answers often go on in the line of a picture. */
const BLOCK_AFTER_LINK = /(!\[[^\]\n]*\]\([^)\n]*\)[ \t]*|\[[^\]\n]+\]\([^)\n]*\))(?=(?:#{1,6}|[-*+>]|\d+\.)[ \t]+\S)/g

const HEADING = /^(#{1,6})\s+(\S.*)$/
const RULE = /^(?:---+|\*\*\*+)\s*$/
const QUOTE = /^ {0,3}>/
const ITEM = /^([ \t]*)([-*+]|\d+\.)[ \t]+(.*)$/
const BLOCK_TAG = /^\s*<\/?(?:h[1-6]|div|p|ul|ol|li|blockquote|pre|table|thead|tbody|tr|td|th|hr|img)[\s/>]/i
const SEPARATOR = /^\s*\|?(?:\s*:?-+:?\s*\|)*\s*:?-+:?\s*\|?\s*$/

export function isMarkdownTableRow(line: string): boolean {
  const row = line.trim()
  if (row.length < 2 || row.split('|').length < 3 || ITEM.test(line)) return false
  return row.startsWith('|') || row.endsWith('|') || SEPARATOR.test(row)
}

interface Item {
  indent: number
  tag: 'ul' | 'ol'
  html: string
}

class Blocks {
  constructor(
    private readonly parts: KeptParts,
    private readonly options: MarkdownOptions,
  ) {}

  read(lines: readonly string[]): string {
    const blocks: string[] = []
    for (let at = 0; at < lines.length;) {
      const line = lines[at]!
      const heading = HEADING.exec(line)
      const start = at++
      const take = (belongs: (line: string) => boolean): string[] => {
        while (at < lines.length && belongs(lines[at]!)) at++
        return lines.slice(start, at)
      }
      if (!line.trim()) continue
      if (heading) {
        const [, marks = '', text = ''] = heading
        const level = marks.length
        blocks.push(`<h${level}>${this.inline(text.trim())}</h${level}>`)
      } else if (RULE.test(line)) blocks.push('<hr>')
      else if (this.parts.isBlock(line)) blocks.push(line.trim())
      else if (QUOTE.test(line)) {
        const quoted = take((next) => QUOTE.test(next)).map((next) => next.replace(/^ {0,3}> ?/, ''))
        blocks.push(`<blockquote>${this.read(quoted)}</blockquote>`)
      } else if (ITEM.test(line)) {
        const end = this.endOfList(lines, start)
        blocks.push(this.list(lines.slice(start, end)))
        at = end
      } else if (isMarkdownTableRow(line)) blocks.push(this.table(take(isMarkdownTableRow)))
      else if (BLOCK_TAG.test(line)) blocks.push(this.inline(line.trim()))
      else blocks.push(`<p>${this.joined(take((next) => !this.beginsBlock(next)))}</p>`)
    }
    return blocks.join('\n')
  }

  private beginsBlock(line: string): boolean {
    return (
      [HEADING, RULE, QUOTE, ITEM, BLOCK_TAG].some((form) => form.test(line)) ||
      !line.trim() ||
      this.parts.isBlock(line) ||
      isMarkdownTableRow(line)
    )
  }

  private inline(text: string): string {
    return inlineToHtml(text, this.parts)
  }

  private joined(lines: readonly string[]): string {
    const texts = lines.map((line) => line.trim())
    // marks may begin in one line and end in another
    return this.inline(texts.join('\n')).replaceAll('\n', this.options.breaks ? '<br>' : ' ')
  }

  /** Items, what is indented under them, and blank lines between them. */
  private endOfList(lines: readonly string[], start: number): number {
    let end = start
    for (let at = start; at < lines.length; at++) {
      const line = lines[at]!
      if (ITEM.test(line) || /^(?: {2}|\t)\s*\S/.test(line)) end = at + 1
      else if (line.trim()) break
    }
    return end
  }

  private list(lines: readonly string[]): string {
    const items: Item[] = []
    let texts: string[] = []
    const finish = (): void => {
      const item = items.at(-1)
      if (item && texts.length > 0) item.html += this.joined(texts)
      texts = []
    }
    for (const line of lines) {
      const [, indent = '', mark = '', text = ''] = ITEM.exec(line) ?? []
      if (mark) {
        finish()
        const width = indent.replaceAll('\t', '    ').length
        items.push({ indent: Math.floor(width / 2), tag: /\d/.test(mark) ? 'ol' : 'ul', html: '' })
      }
      const content = mark ? text : line
      if (this.parts.isBlock(content)) {
        finish()
        items.at(-1)!.html += content.trim()
      } else if (content.trim()) texts.push(content)
    }
    finish()
    return nest(items)
  }

  private table(rows: readonly string[]): string {
    const cells = rows.filter((row) => !SEPARATOR.test(row)).map(cellsOf)
    const [head, ...body] = cells
    if (!head) return ''
    const row = (tag: string, texts: readonly string[], indent: string): string =>
      [
        `${indent}<tr>`,
        ...texts.map((text) => `${indent}  <${tag}>${this.inline(text)}</${tag}>`),
        `${indent}</tr>`,
      ].join('\n')
    return [
      '<table class="prosemirror-table">',
      '  <thead>',
      row('th', head, '    '),
      '  </thead>',
      ...(body.length > 0 ? ['  <tbody>', ...body.map((texts) => row('td', texts, '    ')), '  </tbody>'] : []),
      '</table>',
    ].join('\n')
  }
}

const cellsOf = (row: string): string[] =>
  row
    .trim()
    .replace(/^\||\|$/g, '')
    .split('|')
    .map((cell) => cell.trim())

/** Lists in lists, by indentation. */
function nest(items: readonly Item[]): string {
  const open: Item[] = []
  let html = ''
  for (const item of items) {
    while (open.length > 1 && item.indent < open.at(-1)!.indent) html += `</li></${open.pop()!.tag}>`
    const last = open.at(-1)
    if (!last || item.indent > last.indent) {
      open.push(item)
      html += `<${item.tag}><li>${item.html}`
    } else {
      html += last.tag === item.tag ? `</li><li>${item.html}` : `</li></${last.tag}><${item.tag}><li>${item.html}`
      open[open.length - 1] = item
    }
  }
  return html + open.reduceRight((end, { tag }) => `${end}</li></${tag}>`, '')
}
