import type { Node, NodeType } from '@tiptap/pm/model'
import { insertPoint, type Transform } from '@tiptap/pm/transform'
import type { Range } from './places'

/**
 * Puts blocks into the text that stand for themselves. They part a paragraph, but neither a heading nor code. Answers
 * where they stand.
 * @param isCursor the user writes on there, and needs a line behind them
 */
export function putApart(tr: Transform, at: number, blocks: readonly Node[], isCursor: boolean): Range {
  const from = makeRoom(tr, at, blocks[0]!.type, isCursor)
  tr.insert(from, blocks)
  return { from, to: from + blocks.reduce((size, { nodeSize }) => size + nodeSize, 0) }
}

/**
 * Behind a picture, a table or code one writes on in a line of its own, not in the paragraph that follows.
 * @param cursor where it stood before all changes: the rest of its own line is as good
 */
export function makeLine(tr: Transform, at: number, cursor: number): void {
  const { parent, nodeAfter } = tr.doc.resolve(at)
  const isEmpty = nodeAfter?.type.name === 'paragraph' && nodeAfter.content.size === 0
  const isThere = isEmpty || (nodeAfter !== null && tr.mapping.map(cursor) === at + 1)
  if (!parent.isTextblock && !isThere) tr.insert(at, tr.doc.type.schema.nodes.paragraph!.create())
}

/** The start of a paragraph is the place before it, where that can hold such a block. */
export function placeBefore(doc: Node, at: number, type: NodeType): number {
  const $at = doc.resolve(at)
  if (!$at.parent.isTextblock || $at.parentOffset > 0) return at
  const index = $at.index(-1)
  return $at.node(-1).canReplaceWith(index, index, type) ? $at.before() : at
}

function makeRoom(tr: Transform, place: number, type: NodeType, isCursor: boolean): number {
  const at = placeBefore(tr.doc, place, type)
  const $at = tr.doc.resolve(at)
  const { parent, parentOffset } = $at
  if (!parent.isTextblock) return insertPoint(tr.doc, at, type) ?? ($at.depth > 0 ? $at.after(1) : at)
  const isHeading = parent.type.name === 'heading'
  const isEnd = parentOffset === parent.content.size
  if (parent.type.spec.code || (isEnd ? !isCursor : isHeading)) return $at.after()
  tr.split(at, 1, isEnd ? [{ type: tr.doc.type.schema.nodes.paragraph! }] : undefined)
  return at + 1
}
