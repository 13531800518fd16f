import { Extension } from '@tiptap/core'
import { Fragment, type Node, type ResolvedPos, type Slice } from '@tiptap/pm/model'
import { Plugin, Selection, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'
import { selectedText } from '../export/plainText'

/** A line that three clicks have marked and that was cut. */
interface CutLine {
  /** The line, or a list with its point. */
  block: Node
  /** What the clipboard holds of it. */
  html: string
  /** The empty line in its place. */
  left: Node
}

/**
 * Lines that are pasted or dropped with their ends come before the line that begins there, and each stays what it is. The
 * editor's library would join the first one with that.
 *
 * Whoever marks a line by three clicks and cuts it moves it as a whole: it also comes behind the line that ends there.
 * Elsewhere it is words, as what was copied is everywhere: behind a label, and in place of what is selected. The empty line
 * that it leaves goes when it is pasted: until then one may write on there.
 */
export const wholeLines = Extension.create({
  name: 'wholeLines',
  addProseMirrorPlugins() {
    let isPlain = false
    /** By three clicks. */
    let marked: Selection | undefined
    let moved: CutLine | undefined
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
          handleTripleClick({ state }) {
            marked = state.selection
            return false
          },
          handleDOMEvents: {
            copy() {
              moved = undefined
            },
            cut(view, event) {
              const { selection } = view.state
              const isWhole = view.editable && selection === marked && isLine(selection)
              moved = isWhole && event.clipboardData ? cutLine(view, event.clipboardData) : undefined
              if (moved) event.preventDefault()
              return moved !== undefined
            },
          },
          handlePaste({ state, dispatch }, { clipboardData }, slice) {
            const { selection, tr } = state
            const wasCut = !isPlain && moved && clipboardData?.getData('text/html').includes(moved.html)
            const line = wasCut ? moved : undefined
            const lines = line ? Fragment.from(line.block) : withoutEnd(slice, tr.doc)
            const isPut =
              selection.empty && putLines(tr, selection.from, lines, { isPlain, wasCut: Boolean(line) }) !== null
            if (!isPut && !line) return false
            if (!isPut) tr.replaceSelection(slice)
            if (line) removeEmptied(tr, line.left)
            dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste'))
            return true
          },
          handleDrop(view, { clientX, clientY }, slice, isMoved) {
            const { pos } = view.posAtCoords({ left: clientX, top: clientY })!
            const { tr } = view.state
            if (isMoved) tr.deleteSelection()
            const start = putLines(tr, tr.mapping.map(pos), withoutEnd(slice, tr.doc))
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

function cutLine(view: EditorView, clipboard: DataTransfer): CutLine {
  const { selection, tr } = view.state
  const { $from } = selection
  const [list, point] = [$from.node(-2), $from.node(-1)]
  const block = beginsPoint($from) ? list.copy(Fragment.from(point.copy(Fragment.from($from.parent)))) : $from.parent
  const html = view.serializeForClipboard(selection.content()).dom.innerHTML
  clipboard.setData('text/html', html)
  clipboard.setData('text/plain', selectedText(view.state))
  view.dispatch(tr.deleteSelection().scrollIntoView().setMeta('uiEvent', 'cut'))
  return { block, html, left: view.state.selection.$from.parent }
}

/** Whether these are all words of a line. Shift and three clicks mark more, or less. */
const isLine = (selection: Selection): boolean =>
  selection instanceof TextSelection &&
  !selection.empty &&
  !selection.$from.parent.type.spec.code &&
  selection.from === selection.$from.start() &&
  selection.to === selection.$from.end()

/** "姓名：" and "1、" wait for words. */
const isLabel = ({ type, textContent }: Node): boolean => type.name === 'paragraph' && /[：:、]\s*$/.test(textContent)

/** Nodes never change: if somebody has written in that line, it isn't there any more. */
function removeEmptied(tr: Transaction, line: Node): void {
  let at: number | undefined
  tr.doc.descendants((node, place) => {
    if (node === line) at = place
    return at === undefined
  })
  if (at !== undefined) tr.deleteRange(at, at + line.nodeSize)
}

/**
 * Answers where they stand; null if these are no whole lines, or none begins there.
 * @param isPlain text is of no kind: in a list its lines are points
 * @param wasCut they may also stand behind the line that ends there
 */
function putLines(
  tr: Transaction,
  at: number,
  lines: Fragment,
  { isPlain = false, wasCut = false } = {},
): number | null {
  const $at = tr.doc.resolve(at)
  const { size } = $at.parent.content
  const isBehind = wasCut && $at.parentOffset === size && !isLabel($at.parent)
  if (!$at.parent.isTextblock || size === 0 || ($at.parentOffset > 0 && !isBehind)) return null
  // behind the words of a point come its inner ones
  const isInPoint = beginsPoint($at) && !(isBehind && $at.node(-1).childCount > 1)
  /** Of what begins or ends there: the line, or its point. */
  const depth = isInPoint ? $at.depth - 1 : $at.depth
  const around = $at.node(depth - 1)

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

  let place = isBehind ? $at.after(depth) : $at.before(depth)
  if (isInPoint && !isPoint(first)) place = partList(tr, place)
  const { nodeBefore, nodeAfter } = tr.doc.resolve(place)
  tr.insert(place, lines)
  const end = place + lines.size
  if (wasCut) tr.setSelection(Selection.near(tr.doc.resolve(end), -1))
  // a point that comes beside a list belongs to it
  if (!first.isTextblock && !isPoint(first)) {
    if (wasCut && nodeAfter?.type === first.type && (nodeAfter.attrs.start ?? 1) === 1) tr.join(end)
    if (nodeBefore?.type === first.type) tr.join(place)
  }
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

/** Answers a place at this edge of a point that is in no list. The points from there on keep their numbers. */
function partList(tr: Transaction, at: number): number {
  const $at = tr.doc.resolve(at)
  const { type, attrs, childCount } = $at.parent
  if ($at.index() === 0) return at - 1
  if ($at.index() === childCount) return at + 1
  tr.split(at, 1, [{ type, attrs: { ...attrs, start: attrs.start + $at.index() } }])
  return at + 1
}

const isPoint = (node: Node | null): boolean => node?.type.name === 'listItem'

const beginsPoint = ($at: ResolvedPos): boolean => isPoint($at.node(-1)) && $at.index(-1) === 0

/** Points of an inner list may come without the words of the outer one. */
const isWhole = ({ type, content, firstChild }: Node): boolean =>
  type.validContent(content) && (!firstChild || isWhole(firstChild))
