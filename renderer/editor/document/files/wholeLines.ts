/**
 * Lines that are moved with their ends come before the line that begins there, and each stays what it is. The editor's library
 * would join the first one with that.
 */
import { Fragment, type Node, type Slice } from '@tiptap/pm/model'
import { TextSelection } from '@tiptap/pm/state'
import type { Transform } from '@tiptap/pm/transform'
import type { EditorView } from '@tiptap/pm/view'

/** Answers whether these are such lines, and the cursor stands before one. */
export function pasteLines(view: EditorView, slice: Slice, isPlain: boolean): boolean {
  const { selection, tr } = view.state
  if (!selection.empty || putLines(tr, selection.from, slice, isPlain) === null) return false
  view.dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste'))
  return true
}

export function dropLines(view: EditorView, place: number, slice: Slice, isMoved: boolean): boolean {
  const { tr } = view.state
  if (isMoved) tr.deleteSelection()
  const start = putLines(tr, tr.mapping.map(place), slice)
  if (start === null) return false
  tr.setSelection(TextSelection.between(tr.doc.resolve(start), tr.doc.resolve(tr.mapping.map(place))))
  view.focus()
  view.dispatch(tr.setMeta('uiEvent', 'drop'))
  return true
}

/** Answers where they stand. */
function putLines(tr: Transform, at: number, { content, openStart, openEnd }: Slice, isPlain = false): number | null {
  const $at = tr.doc.resolve(at)
  const { parent: line, parentOffset } = $at
  if (openStart === 0 || parentOffset > 0 || !line.isTextblock || line.content.size === 0) return null
  const isInPoint = isPoint($at.node(-1)) && $at.index(-1) === 0
  const depth = isInPoint ? $at.depth - 1 : $at.depth
  const around = $at.node(depth - 1)

  // the end of the last line is the beginning of an empty one
  const $end = tr.doc.type.create(null, content).resolve(content.size - openEnd)
  if (!$end.parent.isTextblock || $end.parent.content.size > 0) return null
  let end = openEnd
  while (end > 1 && $end.node(end - 1).childCount === 1) end--
  let lines = content.cut(0, $end.before(end))
  // without the cell, list or quotation that they come from, if they come into another one
  while (lines.childCount === 1) {
    const block = lines.firstChild!
    const isThere = block.type === around.type || (isInPoint && isPoint(block.firstChild))
    if (!isThere && !block.type.spec.tableRole && isWhole(block)) break
    lines = block.content
  }
  // plain text is of no kind: in a list its lines are points
  if (isPlain && isInPoint) lines = Fragment.from(lines.content.map((line) => $at.node(-1).type.create(null, line)))
  const first = lines.firstChild
  if (!first || first.type.spec.tableRole || !isWhole(first)) return null

  let place = $at.before(depth)
  if (isInPoint && !isPoint(first)) {
    const index = $at.index(depth - 1)
    // the list is parted, and goes on counting
    const attrs = { ...around.attrs, start: around.attrs.start + index }
    if (index > 0) tr.split(place, 1, [{ type: around.type, attrs }])
    place += index > 0 ? 1 : -1
  }
  const { nodeBefore } = tr.doc.resolve(place)
  tr.insert(place, lines)
  // a point that comes behind its list belongs to it
  if (!first.isTextblock && !isPoint(first) && nodeBefore?.type === first.type) tr.join(place)
  return place
}

const isPoint = (node: Node | null): boolean => node?.type.name === 'listItem'

/** Points of an inner list may come without the words of the outer one. */
const isWhole = ({ type, content, firstChild }: Node): boolean =>
  type.validContent(content) && (!firstChild || isWhole(firstChild))
