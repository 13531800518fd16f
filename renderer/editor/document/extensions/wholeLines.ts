import { Extension } from '@tiptap/core'
import { Fragment, type Node, type Slice } from '@tiptap/pm/model'
import { Plugin, TextSelection } from '@tiptap/pm/state'
import type { Transform } from '@tiptap/pm/transform'

/**
 * Lines that are pasted or dropped with their ends come before the line that begins there, and each stays what it is. The
 * editor's library would join the first one with that.
 */
export const wholeLines = Extension.create({
  name: 'wholeLines',
  addProseMirrorPlugins() {
    let isPlain = false
    return [
      new Plugin({
        props: {
          transformPastedText(text) {
            isPlain = true
            return text
          },
          transformPastedHTML(html) {
            isPlain = false
            return html
          },
          handlePaste({ state, dispatch }, _event, slice) {
            const { selection, tr } = state
            if (!selection.empty || putLines(tr, selection.from, slice, isPlain) === null) return false
            dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste'))
            return true
          },
          handleDrop(view, { clientX, clientY }, slice, isMoved) {
            const { pos } = view.posAtCoords({ left: clientX, top: clientY })!
            const { tr } = view.state
            if (isMoved) tr.deleteSelection()
            const start = putLines(tr, tr.mapping.map(pos), slice, false)
            if (start === null) return false
            tr.setSelection(TextSelection.between(tr.doc.resolve(start), tr.doc.resolve(tr.mapping.map(pos))))
            view.focus()
            view.dispatch(tr.setMeta('uiEvent', 'drop'))
            return true
          },
        },
      }),
    ]
  },
})

/**
 * Answers where they stand; null if these are no whole lines, or none begins there.
 * @param isPlain text is of no kind: in a list its lines are points
 */
function putLines(tr: Transform, at: number, slice: Slice, isPlain: boolean): number | null {
  const $at = tr.doc.resolve(at)
  if (!$at.parent.isTextblock || $at.parentOffset > 0 || $at.parent.content.size === 0) return null
  const isInPoint = isPoint($at.node(-1)) && $at.index(-1) === 0
  /** Of what begins there: the line, or its point. */
  const depth = isInPoint ? $at.depth - 1 : $at.depth
  const around = $at.node(depth - 1)

  let lines = withoutEnd(slice, tr.doc)
  // they leave the cell, and come into a list or quotation without their own
  while (lines.childCount === 1) {
    const block = lines.firstChild!
    const isThere = block.type === around.type || (isInPoint && isPoint(block.firstChild))
    if (!isThere && !block.type.spec.tableRole && isWhole(block)) break
    lines = block.content
  }
  if (isPlain && isInPoint) lines = Fragment.from(lines.content.map((line) => $at.node(-1).type.create(null, line)))
  const first = lines.firstChild
  if (!first || first.type.spec.tableRole || !isWhole(first)) return null

  let place = $at.before(depth)
  if (isInPoint && !isPoint(first)) place = partList(tr, place)
  const { nodeBefore } = tr.doc.resolve(place)
  tr.insert(place, lines)
  // a point that comes behind its list belongs to it
  if (!first.isTextblock && !isPoint(first) && nodeBefore?.type === first.type) tr.join(place)
  return place
}

/** The end of the last line is the beginning of an empty one. Nothing is left of what doesn't end so. */
function withoutEnd({ content, openEnd }: Slice, { type }: Node): Fragment {
  const $end = type.create(null, content).resolve(content.size - openEnd)
  if (!$end.parent.isTextblock || $end.parent.content.size > 0) return Fragment.empty
  let depth = openEnd
  while (depth > 1 && $end.node(depth - 1).childCount === 1) depth--
  return content.cut(0, $end.before(depth))
}

/** Answers a place before this point that is in no list. The points from there on keep their numbers. */
function partList(tr: Transform, at: number): number {
  const $at = tr.doc.resolve(at)
  const { type, attrs } = $at.parent
  if ($at.index() === 0) return at - 1
  tr.split(at, 1, [{ type, attrs: { ...attrs, start: attrs.start + $at.index() } }])
  return at + 1
}

const isPoint = (node: Node | null): boolean => node?.type.name === 'listItem'

/** Points of an inner list may come without the words of the outer one. */
const isWhole = ({ type, content, firstChild }: Node): boolean =>
  type.validContent(content) && (!firstChild || isWhole(firstChild))
