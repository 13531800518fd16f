/**
 * How others change the document: the assistant, the files that are dropped. Texts are Markdown. Each edit is one step
 * back; none happens while the document can't be edited, which the answer `false` tells.
 */
import { type Editor, getTextBetween, getTextSerializersFromSchema } from '@tiptap/core'
import { closeHistory } from '@tiptap/pm/history'
import type { Node } from '@tiptap/pm/model'
import { NodeSelection, type Transaction } from '@tiptap/pm/state'
import { putCursor } from './cursor'
import { Passage } from './passage/Passage'
import { type Place, placesIn, type Range, rangeOf } from './passage/places'
import { makeLine } from './passage/putApart'
import { putText } from './passage/putText'
import { markdownBlocks } from './writing/readBlocks'

export type { Passage }

export const PASSAGE_GONE = '这段文字已被修改，或已经不在文档里'
/** Why a selection with text in it may be refused. */
export const SEVERAL_CELLS = '一次只能替换一个单元格或一段代码'

/**
 * In place of the selection, or at the cursor, which stands behind the new text then. False also when the selection
 * reaches over several cells.
 */
export function replaceSelection(editor: Editor, markdown: string): boolean {
  const { selection, tr } = editor.state
  if (!editor.isEditable || !selectedPlaces(editor)) return false
  // a picture makes way only when it is selected by itself
  if (selection instanceof NodeSelection) tr.delete(selection.from, selection.to)
  return put(editor, tr, { from: selection.from, to: tr.mapping.map(selection.to) }, markdown)
}

/** Behind the paragraph, or the picture, that is selected; the cursor goes there, too. */
export function insertBehind(editor: Editor, markdown: string): boolean {
  const { selection, tr } = editor.state
  if (selection.empty || !editor.isEditable) return replaceSelection(editor, markdown)
  const places = selectedPlaces(editor)
  const $end = tr.doc.resolve(places?.length ? rangeOf(places).to : selection.to)
  const at = $end.parent.isTextblock ? $end.after() : $end.pos
  return put(editor, tr, { from: at, to: at }, markdown)
}

function put(editor: Editor, tr: Transaction, range: Range, markdown: string): boolean {
  const { to } = putText(tr, range, markdown, editor.state.selection.empty)
  makeLine(tr, to, range.to)
  editor.view.dispatch(closeHistory(tr))
  putCursor(editor, to)
  return true
}

/** In place of all that is selected, pictures included. */
export function pasteMarkdown(editor: Editor, markdown: string): boolean {
  const { tr } = editor.state
  const { from } = tr.deleteSelection().selection
  const { to } = putText(tr, { from, to: from }, markdown, true)
  makeLine(tr, to, editor.state.selection.to)
  editor.view.dispatch(tr.scrollIntoView().setMeta('uiEvent', 'paste')) // addresses in it become links
  return putCursor(editor, to)
}

/** Behind the selection, which stays in the document. */
export function insertAIContent(editor: Editor, markdown: string): boolean {
  const passage = rememberCursor(editor)
  const isWritten = passage.replace(markdown)
  passage.forget()
  return isWritten
}

export function replaceFullContent(editor: Editor, markdown: string): boolean {
  const { doc, schema, tr } = editor.state
  if (!editor.isEditable) return false
  editor.view.dispatch(closeHistory(tr).replaceWith(0, doc.content.size, markdownBlocks(schema, markdown)))
  return putCursor(editor, 0)
}

export const getFullContent = (editor: Editor): string => editor.getText({ blockSeparator: '\n' })

/** The part of the full content that stands before a place. */
export const getContentBefore = ({ state: { doc, schema } }: Editor, to: number): string =>
  getTextBetween(doc, { from: 0, to }, { blockSeparator: '\n', textSerializers: getTextSerializersFromSchema(schema) })

/** Null: nothing is selected. */
export function getSelectedText({ state: { doc, selection } }: Editor, separator = '\n'): string | null {
  if (selection.empty) return null
  // selected cells are a range each, of which `from` and `to` tell only one
  const ranges = selection.ranges.map(({ $from, $to }) => [$from.pos, $to.pos] as const).toSorted(([a], [b]) => a - b)
  return ranges.map(([from, to]) => textBetween(doc, from, to, separator)).join(separator)
}

/** A break within a paragraph parts lines, too. */
export const textBetween = (doc: Node, from: number, to: number, separator = '\n'): string =>
  doc.textBetween(from, to, separator, ({ type }) => (type.name === 'hardBreak' ? separator : ''))

/** Nothing is selected or marked any more. */
export const clearSelection = (editor: Editor): boolean =>
  editor.commands.clearTextSelectionHighlight() && putCursor(editor, editor.state.selection.to)

/** A question goes. The passage that it is about stays selected for the answer. */
export const noteQuestion = (editor: Editor, hasPassage: boolean): boolean =>
  hasPassage ? editor.commands.releaseTextSelectionHighlight() : clearSelection(editor)

/** The selected text, to be replaced later. Null: none is selected, or that of several cells. */
export function rememberSelection(editor: Editor): Passage | null {
  const places = selectedPlaces(editor)
  return places?.length ? new Passage(editor, rangeOf(places)) : null
}

/** The place behind the selection, for a text that comes later. */
export function rememberCursor(editor: Editor): Passage {
  const { to } = editor.state.selection
  return new Passage(editor, { from: to, to })
}

/** Selected cells are a range each. */
const selectedPlaces = ({ state: { doc, selection } }: Editor): Place[] | null =>
  selection.ranges.length > 1 ? null : placesIn(doc, selection)
