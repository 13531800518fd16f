/** The field in which questions to the editor's assistant are typed: plain lines with chips among them. */
import { Editor } from '@tiptap/core'
import { Document } from '@tiptap/extension-document'
import { Paragraph } from '@tiptap/extension-paragraph'
import { Text } from '@tiptap/extension-text'
import { Placeholder, UndoRedo } from '@tiptap/extensions'
import { Fragment, type Node, type Schema, Slice } from '@tiptap/pm/model'
import { changeQuietly } from '../../document/cursor'
import { type TagData, TagNode } from './TagNode'

export function createQuestionField(hint: () => string): Editor {
  return new Editor({
    element: document.createElement('div'),
    extensions: [Document, Paragraph, Text, UndoRedo, TagNode, Placeholder.configure({ placeholder: hint })],
    editorProps: {
      attributes: { role: 'textbox', 'aria-multiline': 'true', 'aria-label': '输入消息...', dir: 'auto' },
      // Enter counts as handled in each case, so the editor adds no line by itself, while the
      // event still bubbles to the box.
      handleKeyDown: ({ state, dispatch }, { key, shiftKey, ctrlKey, metaKey }) => {
        if (key !== 'Enter') return false
        // without Shift it sends, which the box around the field sees to
        const tr = state.tr.deleteSelection()
        // Splits where the selection was: "一二三" with the middle character selected becomes "一" and
        // "三" on two lines.
        if (shiftKey || ctrlKey || metaKey) dispatch(tr.split(tr.selection.from).scrollIntoView())
        return true
      },
      handlePaste: ({ state, dispatch }, { clipboardData }) => {
        const text = clipboardData?.getData('text/plain')
        if (text) dispatch(state.tr.replaceSelection(linesOf(state.schema, text)).scrollIntoView())
        // Also handled when there is no plain text, so that formatted content never gets in by the
        // default way.
        return true
      },
    },
  })
}

/** Each line a paragraph, empty ones, too. */
function linesOf(schema: Schema, words: string): Slice {
  // "\r\n" is one break, not two. An empty line gets no text node, because the schema refuses
  // empty text.
  const lines = words
    .split(/\r\n?|\n/)
    .map((line) => schema.nodes.paragraph!.create(null, line ? schema.text(line) : null))
  // Open by one level on both sides: the first line joins the paragraph at the cursor and the last
  // one what follows it. "a\nb" pasted between x and y gives "xa" and "by".
  return new Slice(Fragment.from(lines), 1, 1)
}

export interface FieldContent {
  text: string
  tags: TagData[]
}

export function serializeTagInput(doc: Node): FieldContent {
  const tags: TagData[] = []
  doc.descendants(({ type, attrs }) => {
    if (type.name === 'tag') tags.push(attrs as TagData)
  })
  // A chip is a leaf without text of its own, so its label is put in here.
  const text = doc.textBetween(0, doc.content.size, '\n', ({ attrs }) =>
    attrs.type === 'image-generation' ? '' : String(attrs.label),
  )
  return { text: text.trim(), tags }
}

export const setText = ({ view }: Editor, text: string): void => {
  const { state } = view
  // Takes the closed paragraphs, not the open slice. Empty text still makes one empty paragraph.
  view.dispatch(state.tr.replaceWith(0, state.doc.content.size, linesOf(state.schema, text).content))
}

/** There is one chip of each kind: a new one takes the place of the old. */
export function insertTag(field: Editor, tag: TagData): void {
  const { tr, schema, doc } = field.state
  const node = schema.nodes.tag!.create(tag)
  const [known] = placesOf(doc, tag.type)
  // A chip takes up one position. Just that is swapped, so the words before it and the space
  // behind it stay.
  if (known) tr.replaceWith(known.at, known.at + 1, node)
  else {
    // One less than the size is the end inside the last paragraph: with "画猫" the size is 4 and the
    // place 3.
    const end = doc.content.size - 1
    const words = [tag.prefix ? schema.text(tag.prefix) : [], node, schema.text(' ')].flat()
    tr.insert(end, words)
  }
  changeQuietly(field, tr)
}

/** Takes chips away, and what was put before them. */
export function removeTags({ view }: Editor, types: readonly TagData['type'][]): void {
  const { state } = view
  const { tr, doc } = state
  // From back to front, so that a deletion doesn't shift the places still to come.
  for (const { at, tag } of types.flatMap((type) => placesOf(doc, type)).toSorted((a, b) => b.at - a.at)) {
    const { prefix = '' } = tag
    const start = at - prefix.length
    // The words go only if they still stand right before the chip; if the user changed them, the
    // chip goes alone. For "比例 " and a chip at 20, 17 to 21 is deleted.
    const isBefore = prefix && start > 0 && doc.textBetween(start, at, '\n', ' ') === prefix
    tr.delete(isBefore ? start : at, at + 1)
  }
  // Without a change nothing is dispatched, so no update follows.
  if (tr.docChanged) view.dispatch(tr)
}

function placesOf(doc: Node, type: TagData['type']): { at: number; tag: TagData }[] {
  const places: { at: number; tag: TagData }[] = []
  doc.descendants((node, at) => {
    if (node.type.name === 'tag' && node.attrs.type === type) places.push({ at, tag: node.attrs as TagData })
  })
  return places
}
