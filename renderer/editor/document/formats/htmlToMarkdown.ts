/*
 * Parses HTML into a tree and writes it as Markdown by two walks that call each other. blocksOf
 * parts the children of a node into blocks and the inline runs between them; blockOf gives each
 * block its form and returns to blocksOf for what a container holds. inlineOf writes the pieces of
 * a run with the spelling that lineOf receives for it. The context is handed down as it is, except
 * that tableOf marks what lies in a cell, where fences and heading signs are left out.
 */
import type { MarkdownOptions } from './markdownToHtml'
import { fenced, headingText, inTicks, joinBlocks, linesInTicks, listText, quoted, tableText } from './markdownParts'
import { type MarkTag, spell, type Spelling, spellMark, spellPicture, spellTarget, spellText } from './spelling'

type Context = MarkdownOptions & { isInCell?: boolean }

export function htmlToMarkdown(html: string, options: MarkdownOptions = {}): string {
  const template = document.createElement('template')
  template.innerHTML = html // runs nothing
  return elementsToMarkdown(template.content, options)
}

/** The blocks inside of a node, a blank line between two. */
export const elementsToMarkdown = (parent: ParentNode & Node, options: MarkdownOptions = {}): string =>
  joinBlocks(blocksOf(parent, options))

/**
 * Tags that aren't listed here are gathered into the current line. The names are in capitals
 * because HTML elements report them so.
 */
const BLOCKS = new Set('P H1 H2 H3 H4 H5 H6 PRE BLOCKQUOTE UL OL HR TABLE DIV IMG'.split(' '))

function blocksOf(parent: Node, context: Context): string[] {
  const blocks: string[] = []
  let line: Node[] = []
  // Runs before each block, to keep the order, and once more at the end, or text behind the last
  // block would be lost.
  const finish = (): void => {
    const text = lineOf(line, context, context.isInCell)
    if (text) blocks.push(text)
    line = []
  }
  for (const node of parent.childNodes) {
    if (node instanceof Element && BLOCKS.has(node.tagName)) {
      finish()
      blocks.push(...blockOf(node, context).filter(Boolean))
    } else line.push(node)
  }
  finish()
  return blocks
}

function blockOf(element: Element, context: Context): string[] {
  const { tagName: tag } = element
  if (/^H\d$/.test(tag)) {
    const line = lineOf([...element.childNodes], context, true)
    return [context.isInCell ? line : headingText(Number(tag[1]), line)]
  }
  if (tag === 'HR') return ['---']
  if (tag === 'IMG') return [pictureOf(element)]
  if (tag === 'PRE') return [context.isInCell ? linesInTicks(element.textContent) : codeOf(element)]
  if (tag === 'BLOCKQUOTE') return [quoted(joinBlocks(blocksOf(element, context)))]
  if (tag === 'UL' || tag === 'OL') return [listOf(element, context)]
  if (tag === 'TABLE') return [tableOf(element, context)]
  // The attribute counts before the inner source, even when it is empty. Without any source the
  // block is an empty text, which blocksOf filters out.
  if (element.matches('[data-type="mermaid-diagram"]')) {
    const source = element.getAttribute('data-content') ?? element.querySelector('pre.mermaid-source')?.textContent
    return [source?.trim() ? fenced(source.trim(), 'mermaid') : '']
  }
  // Paragraphs and plain containers dissolve into their content. A paragraph with words, a picture
  // and more words becomes three blocks, since a picture is a block itself.
  return blocksOf(element, context)
}

function codeOf(pre: Element): string {
  const code = pre.querySelector('code')
  const [, language] = /language-(\S+)/.exec(code?.className ?? '') ?? []
  return fenced((code ?? pre).textContent, pre.hasAttribute('data-mermaid') ? 'mermaid' : language)
}

function pictureOf(picture: Element): string {
  const address = picture.getAttribute('src')
  return address ? spellPicture(address, picture.getAttribute('alt'), picture.getAttribute('title')) : ''
}

function listOf(list: Element, context: Context): string {
  const items = [...list.children].filter((child) => child instanceof HTMLLIElement)
  // An empty first paragraph yields no block, so an empty text stands in for it. Otherwise the
  // next block, such as an inner list, would slip into the line of the item's mark.
  return listText(
    items.map((item) => [
      ...(item.querySelector(':scope > p:first-child:empty') ? [''] : []),
      ...blocksOf(item, context),
    ]),
    list instanceof HTMLOListElement ? list.start : (context.bulletListMarker ?? '-'),
    items.map(({ dataset }) => Number(dataset.indent) || 0),
  )
}

const tableOf = (table: Element, context: Context): string =>
  tableText(
    [...(table as HTMLTableElement).rows].map((row) =>
      [...row.cells].map((cell) => ({
        text: blocksOf(cell, { ...context, breaks: true, isInCell: true }).join('\n'),
        colspan: cell.colSpan,
        rowspan: cell.rowSpan,
      })),
    ),
  )

const lineOf = (nodes: readonly Node[], context: Context, isLine?: boolean): string =>
  spell((spelling) => inlinesOf(nodes, context, spelling).trim(), isLine)

const inlinesOf = (nodes: Iterable<Node>, context: Context, spelling: Spelling): string =>
  [...nodes].map((node) => inlineOf(node, context, spelling)).join('')

const MARKS: Record<string, MarkTag> = {
  STRONG: 'strong',
  B: 'strong',
  EM: 'em',
  I: 'em',
  MARK: 'mark',
  DEL: 'del',
  S: 'del',
  SUP: 'sup',
}

function inlineOf(node: Node, context: Context, spelling: Spelling): string {
  if (node instanceof Text) return spelling.isEscaped ? spellText(node.data, spelling) : escapeTags(node.data)
  if (!(node instanceof Element)) return ''
  const { tagName: tag } = node
  // A block can lie inside an inline tag, as a picture does in a link. It is written in the midst
  // of the line, and the link's brackets close around it.
  if (BLOCKS.has(tag)) return blockOf(node, context).join('\n')
  if (tag === 'BR') return context.breaks ? '\n' : '  \n'
  if (tag === 'CODE') return inTicks(node.textContent)
  const text = inlinesOf(node.childNodes, context, spelling)
  if (tag === 'U') return `<u>${text}</u>`
  // An anchor without an address falls through to the end and leaves only its text.
  const address = tag === 'A' && node.getAttribute('href')
  if (address) return `[${text}]${spellTarget(address, node.getAttribute('title'), spelling)}`
  const style = node.getAttribute('style') ?? ''
  // Only spans with a colour or background keep their tag. Double quotes in the style become
  // single ones, or they would end the attribute that is written around it.
  if (tag === 'SPAN' && /color:|background:/.test(style))
    return `<span style="${style.replaceAll('"', "'")}">${text}</span>`
  return MARKS[tag]
    ? spellMark(MARKS[tag], text, isTight(node, text) ? { ...spelling, hasTags: true } : spelling)
    : text
}

/** Stars hold only at the edge of words and apart from others. Elsewhere the tag itself stays. */
function isTight(element: Element, text: string): boolean {
  // A bold "b" right behind the letter "a" is tight, because a word sign touches its first letter.
  // With a blank between them, on either side of the tag, that edge isn't. A neighbour that is
  // bold or italic itself counts like a letter.
  const { previousSibling: last, nextSibling: next } = element
  return (
    isEmphasis(element) &&
    ((/^\S/.test(text) && (isEmphasis(last) || /\w$/.test(last?.textContent ?? ''))) ||
      (/\S$/.test(text) && (isEmphasis(next) || /^\w/.test(next?.textContent ?? ''))))
  )
}

const isEmphasis = (node: Node | null): boolean => node instanceof Element && node.matches('strong, b, em, i')

/** Text that speaks about tags or entities must not become them. */
const escapeTags = (text: string): string => text.replace(/&(?=#?\w+;)/g, '&amp;').replace(/<(?=[a-z/!])/gi, '&lt;')
