/*
 * Goes down the tree from block to block: blockOf chooses the form of a node, and lists,
 * quotations and table cells call back into it for what they hold. Words go through lineOf, which
 * shares one spelling among the pieces of a line, while inline takes the marks off one by one and
 * wraps what is left. The Markdown signs of blocks come from the helpers for parts, so what is
 * decided here is which content goes into which form.
 */
import type { JSONContent } from '@tiptap/core'
import { indentLevel } from '../indentLevel'
import { fenced, headingText, inTicks, joinBlocks, linesInTicks, listText, quoted, tableText } from './markdownParts'
import { type MarkTag, spell, type Spelling, spellMark, spellPicture, spellTarget, spellText } from './spelling'

/** The document's own tree as Markdown for people: pictures by their first address, colours left out. */
export const editorJsonToMarkdown = (nodes: readonly JSONContent[] = []): string =>
  joinBlocks(nodes.map((node) => blockOf(node)).filter(Boolean))

function blockOf(node: JSONContent, isInCell = false): string {
  const { type, attrs = {}, content = [] } = node
  switch (type) {
    case 'paragraph':
      return lineOf(content, isInCell)
    case 'heading':
      // In a cell only the words of a heading remain. Elsewhere a level that is missing, zero or
      // no number counts as 1.
      return isInCell ? lineOf(content, true) : headingText(Number(attrs.level) || 1, lineOf(content, true))
    case 'bulletList':
      return listText(content.map(itemOf), '-', content.map(indentLevel))
    case 'orderedList':
      // A list that starts at 3 has its items numbered 3, 4, 5, whatever their place in the
      // document.
      return listText(content.map(itemOf), Number(attrs.start ?? 1), content.map(indentLevel))
    case 'blockquote':
      return quoted(editorJsonToMarkdown(content))
    case 'codeBlock':
      return isInCell ? linesInTicks(textOf(node)) : fenced(textOf(node), (attrs.language as string | null) ?? '')
    case 'horizontalRule':
      return '---'
    case 'table':
      // The blocks of a cell are joined by newlines, which tableText turns into break tags,
      // because a row must stay one line.
      return tableText(
        content.map((row) =>
          (row.content ?? []).map((cell) => ({
            text: (cell.content ?? []).map((block) => blockOf(block, true)).join('\n'),
            colspan: Number(cell.attrs?.colspan ?? 1),
            rowspan: Number(cell.attrs?.rowspan ?? 1),
          })),
        ),
      )
    case 'image':
    case 'enhancedImage':
      return pictureOf(node)
    case 'text':
      return lineOf([node], isInCell)
    default:
      // A kind without a case of its own loses its shape but keeps its content. With no content it
      // gives an empty text, which editorJsonToMarkdown filters out.
      return editorJsonToMarkdown(content).trim()
  }
}

/**
 * Empty texts stay in: listText takes the first block for the line of the item's mark, so dropping
 * an empty one would move the next block up.
 */
const itemOf = ({ content = [] }: JSONContent): string[] => content.map((block) => blockOf(block))

const lineOf = (nodes: readonly JSONContent[], isLine: boolean): string =>
  spell((spelling) => inline(nodes, spelling), isLine)

const textOf = ({ text = '', content = [] }: JSONContent): string => text + content.map(textOf).join('')

function pictureOf({ attrs = {} }: JSONContent): string {
  const { alt, src, originalSrc, title } = attrs as Record<string, string | null>
  return spellPicture(originalSrc || src || '', alt ?? '', title ?? '')
}

/** The mark that reaches furthest is the outermost. Code is the innermost: no mark counts inside of it. */
function inline(nodes: readonly JSONContent[], spelling: Spelling): string {
  let text = ''
  for (let at = 0; at < nodes.length;) {
    const node = nodes[at]!
    const ends = (node.marks ?? []).map((mark) => ({ mark, end: endOf(mark, nodes, at) }))
    // If "a" is bold and italic and "b" behind it only bold, bold ends at 2 and italic at 1. Bold
    // is therefore written once around both, and the call for the inner nodes, now without bold,
    // finds the italic.
    const outer = ends.toSorted((a, b) => Number(isCode(a.mark)) - Number(isCode(b.mark)) || b.end - a.end)[0]
    if (outer) {
      const { mark, end } = outer
      const inner = nodes
        .slice(at, end)
        .map((one) => ({ ...one, marks: one.marks?.filter((other) => !isSame(other, mark)) }))
      text += isCode(mark) && node.text ? inTicks(node.text) : withMark(inline(inner, spelling), mark, spelling)
      at = end
    } else {
      if (node.type === 'hardBreak') text += '  \n'
      text +=
        node.type === 'image' || node.type === 'enhancedImage' ? pictureOf(node) : spellText(node.text ?? '', spelling)
      at++
    }
  }
  return text
}

type Mark = NonNullable<JSONContent['marks']>[number]
/**
 * Two neighbouring links with different addresses stay apart, while marks that differ only in
 * other attributes, such as a colour, run on as one.
 */
const isSame = (a: Mark, b: Mark): boolean => a.type === b.type && a.attrs?.href === b.attrs?.href

const isCode = ({ type }: Mark): boolean => type === 'code'

function endOf(mark: Mark, nodes: readonly JSONContent[], at: number): number {
  let end = at + 1
  while (!isCode(mark) && nodes[end]?.marks?.some((one) => isSame(one, mark))) end++
  return end
}

const TAGS: Record<string, MarkTag> = { bold: 'strong', italic: 'em', strike: 'del', superscriptNotation: 'sup' }

function withMark(text: string, { type, attrs = {} }: Mark, spelling: Spelling): string {
  const tag = TAGS[type]
  if (tag) return spellMark(tag, text, spelling)
  if (type === 'link') return `[${text}]${spellTarget((attrs.href as string) || '#', attrs.title as string, spelling)}`
  if (type === 'underline') return `<u>${text}</u>`
  return type === 'highlight' ? `<mark>${text}</mark>` : text
}
