import type { Steps } from '../office/Turn'
import { descend, type XmlNode } from '../office/xml'

const CHANGES = new Set(['ins', 'del', 'moveFrom', 'moveTo', 'rPrChange', 'pPrChange', 'tblPrChange', 'sectPrChange'])

/** A deleted mark makes one paragraph of two. One that ends a section stays. */
const isMarkGone = (node: XmlNode): boolean => {
  const own = node.name === 'p' ? descend(node, 'pPr') : undefined
  const letters = descend(own, 'rPr')
  return Boolean(descend(letters, 'del') ?? descend(letters, 'moveFrom')) && !descend(own, 'sectPr')
}
const isRowGone = (node: XmlNode): boolean => node.name === 'tr' && descend(node, 'trPr', 'del') !== undefined

/** Leaves the paragraphs and rows that remain when all changes are accepted. Answers whether there are changes. */
export function* acceptChanges(root: XmlNode): Steps<boolean> {
  let hasChanges = false
  const waiting = [root]
  for (let node = waiting.pop(); node; node = waiting.pop()) {
    yield
    hasChanges ||= CHANGES.has(node.name)
    if (node.children.some((child) => isMarkGone(child) || isRowGone(child))) node.children = remaining(node.children)
    for (const child of node.children) waiting.push(child)
  }
  return hasChanges
}

function remaining(nodes: readonly XmlNode[]): XmlNode[] {
  const result: XmlNode[] = []
  let before: XmlNode[] = []
  for (const [index, node] of nodes.entries()) {
    if (isRowGone(node)) continue
    const inside = node.children.filter(({ name }) => name !== 'pPr')
    if (isMarkGone(node) && nodes[index + 1]?.name === 'p') before.push(...inside)
    else if (before.length === 0) result.push(node)
    else {
      // the mark that stays decides how the paragraph looks
      result.push({ ...node, children: [...node.children.filter(({ name }) => name === 'pPr'), ...before, ...inside] })
      before = []
    }
  }
  return result
}
