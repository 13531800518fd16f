/** The document as HTML that word processors take over with its look: every element says its own. */
import type { Editor, JSONContent } from '@tiptap/core'
import { escape as escapeHtml } from 'lodash-es'
import { isHeld } from '../images/heldPictures'
import { indentLevel } from '../indentLevel'
import { titleOf } from './fileNames'

/**
 * The style strings end in a semicolon, so they can be strung together. Their double quotes are
 * escaped in `open`.
 */
const FONT = 'font-family: Calibri, "Microsoft YaHei", sans-serif;'
const CODE_FONT = 'font-family: "Courier New", Consolas, monospace;'
const TEXT = 'color: #1F2937;'
const MUTED = 'color: #6B7280;'
const SHADE = 'background-color: #F3F4F6;'
const BODY = 'font-size: 12pt; margin: 0 0 12pt 0; line-height: 1.5;'
const HEADING_SIZES = [28, 22, 18, 14, 12, 12]
const LINK = 'color: #3B82F6; text-decoration: underline;'
const CELL = 'border: 1px solid #E5E7EB; padding: 8pt;'

type Attributes = Record<string, unknown>

/**
 * Leaves the tag unclosed, so that `element` can add `>` and `emptyElement` ` />`. Attributes that
 * are undefined, null or empty are dropped, while 0 is kept. Values are escaped here, so callers
 * pass them raw.
 */
const open = (name: string, style: string, attributes: Attributes = {}): string =>
  Object.entries({ ...attributes, style })
    .filter(([, value]) => value !== undefined && value !== null && value !== '')
    .reduce((all, [key, value]) => `${all} ${key}="${escapeHtml(String(value))}"`, `<${name}`)

/**
 * The content goes in as it is: it must be HTML already, with its text escaped.
 */
const element = (name: string, style: string, content: string, attributes?: Attributes): string =>
  `${open(name, style, attributes)}>${content}</${name}>`
const emptyElement = (name: string, style: string, attributes?: Attributes): string =>
  `${open(name, style, attributes)} />`

/**
 * Begins with a space because it is appended to a finished style. Left is the default and adds
 * nothing.
 */
const alignment = ({ attrs }: JSONContent): string =>
  attrs?.textAlign && attrs.textAlign !== 'left' ? ` text-align: ${attrs.textAlign};` : ''

export const blocksToWordHtml = (nodes: readonly JSONContent[] = []): string => nodes.map(writeBlock).join('')

function writeBlock(node: JSONContent): string {
  const { type, attrs, content } = node
  switch (type) {
    // Text that stands without a block gets a paragraph of its own.
    case 'text':
      return element('p', BODY, writeText(node))
    case 'paragraph':
      return element('p', BODY + alignment(node), inlineToWordHtml(content))
    case 'heading':
      return writeHeading(Number(attrs?.level) || 1, inlineToWordHtml(content), alignment(node))
    case 'bulletList':
    case 'orderedList': {
      const items = (content ?? []).map((item) =>
        element('li', `margin: 0 0 6pt ${24 * indentLevel(item)}pt;`, writeInside(item.content)),
      )
      // A start of 1 is what HTML assumes, so the attribute is left out.
      const start = attrs?.start === 1 ? undefined : attrs?.start
      return element(type === 'bulletList' ? 'ul' : 'ol', 'margin: 12pt 0 12pt 24pt; padding: 0;', items.join(''), {
        start,
      })
    }
    case 'blockquote': {
      const style = `border-left: 4px solid #6B7280; margin: 12pt 0; padding-left: 12pt; ${MUTED} font-style: italic;`
      return element('blockquote', style, writeInside(content))
    }
    case 'codeBlock': {
      const frame = 'margin: 12pt 0; padding: 12pt; border: 1px solid #CCCCCC; border-radius: 4px;'
      const style = `${CODE_FONT} font-size: 11pt; ${frame} ${SHADE} white-space: pre-wrap; word-wrap: break-word;`
      // Only the bare text is taken, so marks inside code don't show. Line breaks survive through
      // `pre-wrap`.
      return element('pre', style, `<code>${escapeHtml((content ?? []).map(({ text }) => text).join(''))}</code>`)
    }
    case 'table':
      return writeTable(node)
    case 'horizontalRule':
      return emptyElement('hr', 'margin: 12pt 0; border: none; border-top: 1px solid #E5E7EB;')
    case 'image':
    case 'enhancedImage':
      return element('p', `${BODY} text-align: center;`, writePicture(node))
    // Unknown wrappers vanish but their children are written; an unknown leaf gives an empty
    // string.
    default:
      return blocksToWordHtml(content)
  }
}

const writeHeading = (level: number, text: string, look = ''): string =>
  element(
    `h${level}`,
    `font-size: ${HEADING_SIZES[level - 1]}pt; margin: 18pt 0 12pt 0; line-height: 1.3; font-weight: bold; ${TEXT}${look}`,
    text,
  )

/** In items, quotes and cells paragraphs are lines, unless they are aligned: elements of their own may stand far apart. */
function writeInside(blocks: readonly JSONContent[] = []): string {
  // Filtering comes before mapping, so `all[index - 1]` below is the previous block that is really
  // written.
  return blocks
    .filter(({ type }) => type !== 'fileOnWay')
    .map((block, index, all) => {
      if (block.type !== 'paragraph') return writeBlock(block)
      const text = inlineToWordHtml(block.content)
      if (block.attrs?.textAlign) return element('p', `margin: 0; text-align: ${block.attrs.textAlign};`, text)
      const last = all[index - 1]
      // A break is needed only between two plain paragraphs: A and B become `A<br />B`. After a
      // list or an aligned paragraph the line has already ended.
      return (last?.type === 'paragraph' && !last.attrs?.textAlign ? '<br />' : '') + text
    })
    .join('')
}

function writeTable({ content = [] }: JSONContent): string {
  const rows = content.map((row, index) => {
    const cells = (row.content ?? []).map(({ type, attrs, content: blocks }) => {
      // The first row is always a header, whatever its cells are called. In a copied part of a
      // table that is the first selected row.
      const isHeader = index === 0 || type === 'tableHeader'
      // headers would be centred
      const look = `${CELL} text-align: ${attrs?.align ?? 'left'};`
      const style = isHeader ? `${look} ${SHADE} font-weight: bold;` : look
      const span = { colspan: spanOf(attrs?.colspan), rowspan: spanOf(attrs?.rowspan) }
      return element(isHeader ? 'th' : 'td', style, writeInside(blocks), span)
    })
    // Shades the rows with index 2, 4 and so on. The header at 0 is left out, and the empty style
    // of the others is dropped by `open`.
    return element('tr', index > 0 && index % 2 === 0 ? 'background-color: #F9FAFB;' : '', cells.join(''))
  })
  // some programs read the width from the attribute alone, and leave no room for the text of cells without it
  const width = { width: '100%' }
  return rows.length > 0
    ? element('table', 'border-collapse: collapse; width: 100%; margin: 12pt 0;', rows.join(''), width)
    : ''
}

/**
 * Spans of 1, or none at all, give undefined, so no attribute is written.
 */
const spanOf = (value: unknown): unknown => (Number(value) > 1 ? value : undefined)

const inlineToWordHtml = (nodes: readonly JSONContent[] = []): string =>
  nodes
    .map((node) => {
      if (node.type === 'text') return writeText(node)
      if (node.type === 'hardBreak') return '<br />'
      return node.type === 'image' || node.type === 'enhancedImage' ? writePicture(node) : ''
    })
    .join('')

/**
 * Each function receives HTML that is already escaped and wraps it once more.
 */
const MARKS: Record<string, (text: string, attributes: Attributes) => string> = {
  bold: (text) => `<strong>${text}</strong>`,
  italic: (text) => `<em>${text}</em>`,
  underline: (text) => `<u>${text}</u>`,
  strike: (text) => `<s>${text}</s>`,
  superscriptNotation: (text) => `<sup>${text}</sup>`,
  code: (text) => element('code', `${CODE_FONT} ${SHADE} padding: 2px 4px; border-radius: 2px;`, text),
  highlight: (text) => element('mark', 'background-color: yellow; padding: 0 2px;', text),
  link: (text, { href }) => element('a', LINK, text, { href: href || '#' }),
}

function writeText({ text = '', marks = [] }: JSONContent): string {
  const { color, backgroundColor } = marks.find(({ type }) => type === 'textStyle')?.attrs ?? {}
  // The escaped text is the seed and each mark wraps what came before: bold, then italic, gives
  // `<em><strong>a</strong></em>`. Marks missing from `MARKS`, such as `textStyle`, change nothing
  // here. A highlight gives way to a background colour of the text's own.
  const marked = marks
    .filter(({ type }) => type !== 'highlight' || !backgroundColor)
    .reduce((all, { type, attrs = {} }) => MARKS[type]?.(all, attrs) ?? all, escapeHtml(text))
  const style = [
    color && `color: ${color};`,
    backgroundColor && `background-color: ${backgroundColor}; padding: 0 2px;`,
  ].filter(Boolean)
  // The span goes outermost, so a link inside it keeps the link colour.
  return style.length > 0 ? element('span', style.join(' '), marked) : marked
}

function writePicture({ attrs = {} }: JSONContent): string {
  const { originalSrc, src, alt, title, width, height } = attrs
  const address = originalSrc || src
  if (!address) return `[图片: ${escapeHtml(alt || '无效')}]`
  // the program that it is pasted into would load it
  if (isHeld(attrs)) return escapeHtml(`[图片: ${alt || '未显示'}] ${address}`)
  // These follow `height: auto` in the style, so a given height overrides it; without one the
  // picture keeps its proportions.
  const size = `${width ? ` width: ${width}px;` : ''}${height ? ` height: ${height}px;` : ''}`
  return emptyElement('img', `max-width: 100%; height: auto;${size}`, { src: address, alt, title })
}

const wrap = (content: string): string => element('div', `${FONT} ${TEXT}`, content)

/** The whole document with its title. */
export function documentToWordHtml(editor: Editor): string {
  const title = titleOf(editor)
  // `writeHeading` expects HTML, hence the escaping of the title. An empty title writes no
  // heading.
  return wrap((title && writeHeading(1, escapeHtml(title))) + blocksToWordHtml(editor.getJSON().content))
}

/** These give their children a form that they would lose without them. */
const GIVES_FORM = new Set(['bulletList', 'orderedList', 'blockquote', 'table'])

/** What is selected. Within one block, that block comes along. */
export function selectionToWordHtml({ state: { doc, selection } }: Editor): string {
  const { from, to, ranges } = selection
  // cells are a range each
  if (ranges.length > 1) {
    // Selected cells come as a whole table or as bare rows. Both are brought down to rows, which
    // `writeTable` takes.
    const { content } = selection.content()
    const rows = content.firstChild?.type.name === 'table' ? content.firstChild.content : content
    return wrap(writeTable({ content: rows.toJSON() as JSONContent[] }))
  }
  const start = doc.resolve(from)
  // Finds the deepest node that holds both ends of the selection. Positions count from the
  // document's start, so the start of that node's content is subtracted: from 3 to 5 in a first
  // paragraph, whose content starts at 1, cuts 2 to 4.
  const depth = start.sharedDepth(to)
  const parent = start.node(depth)
  const content = parent.content.cut(from - start.start(depth), to - start.start(depth))
  // An empty fragment has null as its JSON.
  const nodes = (content.toJSON() ?? []) as JSONContent[]
  const isFormed = parent.isTextblock || GIVES_FORM.has(parent.type.name)
  const form = parent.toJSON() as JSONContent
  // Numbering goes on from the first selected item: in a list that starts at 3, a selection from
  // the second item on starts at 3 + 1 = 4. `attrs` is replaced rather than changed, because the
  // JSON shares that object with the live node.
  if (form.type === 'orderedList') form.attrs = { start: Number(parent.attrs.start) + start.index(depth) }
  // Formed parents are put back around the cut children, so part of a list stays a list. Other
  // children are written alone.
  return wrap(blocksToWordHtml(isFormed && nodes.length > 0 ? [{ ...form, content: nodes }] : nodes))
}
