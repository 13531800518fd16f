/**
 * How others change the document: the assistant, the files that are dropped. Texts are Markdown. Each edit is one step
 * back; none happens while the document can't be edited, which the answer `false` tells.
 */
import type { Editor } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import { Fragment, type Node, Slice } from '@tiptap/pm/model'
import { Selection, type Transaction } from '@tiptap/pm/state'
import { canSplit } from '@tiptap/pm/transform'
import { markdownBlocks } from './writing/readBlocks'

interface Range {
  from: number
  to: number
}

/** In place of the selection, or at the cursor. The new text is selected then. */
export function replaceSelection(editor: Editor, markdown: string): boolean {
  const written = replaceRange(editor, editor.state.selection, markdown)
  if (written) editor.commands.setTextSelection(written)
  return written !== null
}

/** Behind the selection, which stays in the document. */
export function insertAIContent(editor: Editor, markdown: string): boolean {
  const { to } = editor.state.selection
  return replaceRange(editor, { from: to, to }, markdown) !== null
}

export const replaceFullContent = (editor: Editor, markdown: string): boolean =>
  replaceRange(editor, { from: 0, to: editor.state.doc.content.size }, markdown) !== null && putCursor(editor, 0)

export const getFullContent = (editor: Editor): string => editor.getText({ blockSeparator: '\n' })

/** Null: nothing is selected. */
export function getSelectedText({ state: { doc, selection } }: Editor): string | null {
  return selection.empty ? null : doc.textBetween(selection.from, selection.to, '\n')
}

/** Nothing is selected or marked any more. */
export const clearSelection = (editor: Editor): boolean =>
  editor.commands.clearTextSelectionHighlight() && putCursor(editor, editor.state.selection.to)

/** Into the nearest text: behind a picture there is none. */
function putCursor({ view }: Editor, at: number): boolean {
  const { tr } = view.state
  const place = tr.doc.resolve(at)
  const text = Selection.findFrom(place, 1, true) ?? Selection.findFrom(place, -1, true)
  if (text) view.dispatch(tr.setSelection(text))
  return text !== null
}

/** A passage of the document. It moves along with all edits, wherever the cursor is. */
export interface Passage {
  readonly text: string
  /** It was deleted, or another text took the place of the whole document. */
  readonly isGone: boolean
  /** A second text takes the place of the first one. */
  replace: (markdown: string) => boolean
  /** It needn't be followed any longer. */
  forget: () => void
}

/** Null: nothing is selected. */
export function rememberSelection(editor: Editor): Passage | null {
  const text = getSelectedText(editor)
  if (!text?.trim()) return null
  let range: Range = { from: editor.state.selection.from, to: editor.state.selection.to }
  const follow = ({ transaction, appendedTransactions = [] }: Followed): void => {
    for (const { mapping } of [transaction, ...appendedTransactions]) {
      const from = mapping.map(range.from, 1)
      range = { from, to: Math.max(from, mapping.map(range.to, -1)) }
    }
  }
  editor.on('transaction', follow)
  return {
    text,
    get isGone() {
      return range.from === range.to
    },
    replace: (markdown) => {
      const written = replaceRange(editor, range, markdown)
      if (written) range = written
      return written !== null
    },
    forget: () => void editor.off('transaction', follow),
  }
}

interface Followed {
  transaction: Transaction
  appendedTransactions?: Transaction[]
}

/** Answers where the new text stands. */
function replaceRange(editor: Editor, { from, to }: Range, markdown: string): Range | null {
  const { state, view, isEditable } = editor
  if (!isEditable) return null
  const blocks = markdownBlocks(state.schema, markdown)
  const tr = closeHistory(state.tr)
  const places = textPlaces(state.doc, from, to)
  const lines = places.length > 0 ? linesOf(blocks) : null
  if (lines && (lines.length === 1 || places.length > 1)) putLines(tr, places, lines)
  else tr.replaceRange(from, to, Slice.maxOpen(Fragment.from(blocks)))
  const written = { from: tr.mapping.map(from, -1), to: tr.mapping.map(to, 1) }
  view.dispatch(tr.setMeta('scrollIntoView', true))
  return written
}

/** The parts of paragraphs, headings and items that a range touches. */
function textPlaces(doc: Node, from: number, to: number): Range[] {
  const places: Range[] = []
  doc.nodesBetween(from, to, (node, at) => {
    if (!node.isTextblock) return true
    const start = at + 1
    places.push({ from: Math.max(from, start), to: Math.min(to, start + node.content.size) })
    return false
  })
  return places.filter((place) => place.from <= place.to)
}

/** A text without lists, headings and the like, line by line. */
function linesOf(blocks: readonly Node[]): Fragment[] | null {
  if (!blocks.every(({ type }) => type.name === 'paragraph')) return null
  return blocks.flatMap(({ children }) => {
    const lines: Node[][] = [[]]
    for (const child of children)
      if (child.type.name === 'hardBreak') lines.push([])
      else lines.at(-1)!.push(child)
    return lines.map((line) => Fragment.from(line))
  })
}

/** Each line into a block of its own, so that paragraphs, headings and items stay what they are. */
function putLines(tr: Transaction, places: readonly Range[], lines: readonly Fragment[]): void {
  const last = places.length - 1
  const put = (place: Range, content: Fragment): void => void tr.replaceWith(place.from, place.to, content)
  if (lines.length <= places.length) {
    const kept = places[lines.length - 1]!
    // the rest goes, and what stood behind the range follows the last line
    if (kept !== places[last]) tr.delete(kept.to, places[last]!.to)
  }
  for (let at = Math.min(last, lines.length - 1); at >= 0; at--) {
    const place = places[at]!
    if (at === last)
      for (const line of lines.slice(places.length).toReversed()) {
        const isItem = tr.doc.resolve(place.to).node(-1)?.type.name === 'listItem'
        const depth = isItem ? 2 : 1
        if (canSplit(tr.doc, place.to, depth)) tr.split(place.to, depth)
        tr.insert(place.to + 2 * depth, line)
      }
    put(place, lines[at]!)
  }
}
