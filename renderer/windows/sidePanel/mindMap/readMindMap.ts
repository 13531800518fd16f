import markdownIt, { type Token } from 'markdown-it'

export interface MindMapNode {
  text: string
  children: MindMapNode[]
}

const markdown = markdownIt()

const isListStart = (type: string): boolean => type === 'bullet_list_open' || type === 'ordered_list_open'
const isListEnd = (type: string): boolean => type === 'bullet_list_close' || type === 'ordered_list_close'
/** Beside headings, lists and their texts. */
const isForeign = ({ type, block }: Token): boolean =>
  block && !/^(inline|(heading|paragraph|bullet_list|ordered_list|list_item)_(open|close))$/.test(type)

const textOf = ({ children }: Token): string =>
  (children ?? []).map(({ type, content }) => (type === 'softbreak' ? ' ' : content)).join('')

/**
 * Reads an outline of headings and nested lists as trees, mostly one. Nothing for a text that holds more than that: it
 * is to be read, not drawn.
 */
export function readMindMap(text: string): MindMapNode[] | undefined {
  const roots: MindMapNode[] = []
  const path: { node: MindMapNode; depth: number }[] = []
  let [heading, lists, isHeading] = [0, 0, false]

  for (const token of markdown.parse(text, {})) {
    if (isForeign(token)) return undefined
    if (isListStart(token.type)) lists++
    if (isListEnd(token.type)) lists--
    if (token.type === 'heading_open') heading = Number(token.tag.slice(1))
    if (token.type === 'heading_open' || token.type === 'heading_close') isHeading = !isHeading
    if (token.type !== 'inline') continue
    if (!isHeading && lists === 0) return undefined

    const depth = isHeading ? heading : heading + lists
    while ((path.at(-1)?.depth ?? -1) >= depth) path.pop()
    const node = { text: textOf(token), children: [] }
    const siblings = path.at(-1)?.node.children ?? roots
    siblings.push(node)
    path.push({ node, depth })
  }
  return roots.length > 0 ? roots : undefined
}
