import type { JSONContent } from '@tiptap/core'
import { fenced, inTicks, quoted, tableText } from './markdownParts'

/** The document's own tree as Markdown for people: pictures by their first address, colours left out. */
export const editorJsonToMarkdown = (nodes: readonly JSONContent[] = []): string =>
  nodes.map(blockOf).filter(Boolean).join('\n\n')

function blockOf(node: JSONContent): string {
  const { type, attrs = {}, content = [] } = node
  switch (type) {
    case 'paragraph':
      return inline(content)
    case 'heading':
      return `${'#'.repeat(Number(attrs.level) || 1)} ${inline(content)}`
    case 'bulletList':
      return content.map((item) => itemOf(item, '- ')).join('\n')
    case 'orderedList':
      return content.map((item, index) => itemOf(item, `${index + 1}. `)).join('\n')
    case 'blockquote':
      return quoted(editorJsonToMarkdown(content))
    case 'codeBlock':
      return fenced(textOf(node), attrs.language as string)
    case 'horizontalRule':
      return '---'
    case 'table':
      return tableText(
        content.map((row) => (row.content ?? []).map((cell) => (cell.content ?? []).map(blockOf).join('\n'))),
      )
    case 'image':
    case 'enhancedImage':
      return pictureOf(node)
    case 'text':
      return inline([node])
    default:
      return editorJsonToMarkdown(content).trim()
  }
}

/** What follows the first line is indented under it. */
const itemOf = ({ content = [] }: JSONContent, mark: string): string =>
  mark +
  content
    .map(blockOf)
    .join('\n')
    .replace(/\n(?=[^\n])/g, '\n  ')

const textOf = ({ text = '', content = [] }: JSONContent): string => text + content.map(textOf).join('')

function pictureOf({ attrs = {} }: JSONContent): string {
  const { alt, src, originalSrc, title } = attrs as Record<string, string | null>
  return `![${alt ?? ''}](${originalSrc || src}${title ? ` "${title}"` : ''})`
}

/** The mark that reaches furthest is the outermost. */
function inline(nodes: readonly JSONContent[]): string {
  let text = ''
  for (let at = 0; at < nodes.length;) {
    const node = nodes[at]!
    const ends = (node.marks ?? []).map((mark) => ({ mark, end: endOf(mark, nodes, at) }))
    const outer = ends.toSorted((a, b) => b.end - a.end)[0]
    if (outer) {
      const { mark, end } = outer
      const inner = nodes
        .slice(at, end)
        .map((one) => ({ ...one, marks: one.marks?.filter((other) => !isSame(other, mark)) }))
      text += withMark(inline(inner), mark)
      at = end
    } else {
      if (node.type === 'hardBreak') text += '  \n'
      text += node.type === 'image' || node.type === 'enhancedImage' ? pictureOf(node) : (node.text ?? '')
      at++
    }
  }
  return text
}

type Mark = NonNullable<JSONContent['marks']>[number]
const isSame = (a: Mark, b: Mark): boolean => a.type === b.type && a.attrs?.href === b.attrs?.href

function endOf(mark: Mark, nodes: readonly JSONContent[], at: number): number {
  const length = nodes.slice(at).findIndex(({ marks }) => !marks?.some((one) => isSame(one, mark)))
  return length < 0 ? nodes.length : at + length
}

const SIGNS: Record<string, string> = { bold: '**', italic: '*', strike: '~~', superscriptNotation: '^' }

function withMark(text: string, { type, attrs }: Mark): string {
  const sign = SIGNS[type]
  if (sign) return text.replace(/\S(?:.*\S)?/s, (inner) => sign + inner + sign) // blanks go outside
  if (type === 'code') return inTicks(text)
  if (type === 'link') return `[${text}](${(attrs?.href as string) || '#'})`
  if (type === 'underline') return `<u>${text}</u>`
  return type === 'highlight' ? `<mark>${text}</mark>` : text
}
