/**
 * Cursor, selection and focus belong to the user. A press of theirs may move them, by `putCursor` and `focusOn`. Whatever
 * comes without one goes through `changeQuietly`.
 */
import type { Editor } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { Selection, TextSelection, type Transaction } from '@tiptap/pm/state'
import type { EditorView } from '@tiptap/pm/view'

/** The browser tells of the last key or click a moment later. A change in between would put the selection before it back. */
export function readSelection(view: EditorView): Selection {
  view.dom.ownerDocument.dispatchEvent(new Event('selectionchange'))
  return view.state.selection
}

/**
 * Right after the focus has come, the editor takes a cursor at the start for the browser's doing and puts it back. After a
 * key it is the user's.
 */
export function trustKey(view: EditorView): void {
  const { input } = view as unknown as { input: { lastFocus: number } }
  if (input.lastFocus === 0) return
  readSelection(view)
  input.lastFocus = 0
}

/** Into the nearest text: behind a picture there is none. */
export function setCursor(tr: Transaction, at: number): boolean {
  const place = tr.doc.resolve(at)
  const text = Selection.findFrom(place, 1, true) ?? Selection.findFrom(place, -1, true)
  if (text) tr.setSelection(text)
  return text !== null
}

export function putCursor({ view }: Editor, at: number): boolean {
  const { tr } = view.state
  const isPut = setCursor(tr, at)
  if (isPut) view.dispatch(tr)
  return isPut
}

/** The first text: a picture there would be selected, and replaced by the next letter. */
export const startOf = (doc: Node): Selection => Selection.findFrom(doc.resolve(0), 1, true) ?? Selection.atStart(doc)

/** Where the cursor belongs in a newer text: at the words where it stood. */
export function followText(selection: Selection, old: Node, { doc, selection: moved }: Transaction): Selection {
  if (selection.eq(startOf(old))) return startOf(doc)
  const start = old.content.findDiffStart(doc.content)
  const end = old.content.findDiffEnd(doc.content)
  if (!(selection instanceof TextSelection) || start === null || !end) return moved
  const follow = (at: number): number => {
    if (at <= start) return at
    if (at >= end.a) return at + end.b - end.a
    const $at = old.resolve(at)
    let place = 0
    for (const block of doc.children) {
      if (place >= start && block.eq($at.node(1))) return place + at - $at.before(1)
      place += block.nodeSize
    }
    return Math.min(at, Math.max(start, end.b))
  }
  return TextSelection.between(doc.resolve(follow(selection.anchor)), doc.resolve(follow(selection.head)))
}

/** At once: the editor's own command gives the focus a frame later, and keys that are pressed meanwhile go elsewhere. */
export function focusOn({ view }: Editor, place?: 'start' | 'end'): void {
  const { tr, doc } = view.state
  if (place) view.dispatch(tr.setSelection(place === 'start' ? startOf(doc) : Selection.atEnd(doc)).scrollIntoView())
  view.focus()
}

/** What comes beside the selected text isn't selected with it. */
export function changeQuietly({ view }: Editor, tr: Transaction): void {
  const selection = readSelection(view)
  if (selection instanceof TextSelection && !selection.empty) {
    const from = tr.mapping.map(selection.from, 1)
    const to = Math.max(from, tr.mapping.map(selection.to, -1))
    const isForward = selection.anchor < selection.head
    tr.setSelection(TextSelection.between(tr.doc.resolve(isForward ? from : to), tr.doc.resolve(isForward ? to : from)))
  } else tr.setSelection(selection.map(tr.doc, tr.mapping))
  view.dispatch(tr)
}
