import type { Extensions } from '@tiptap/core'
import { Highlight } from '@tiptap/extension-highlight'
import { TableKit } from '@tiptap/extension-table'
import { TextAlign } from '@tiptap/extension-text-align'
import { TextStyle } from '@tiptap/extension-text-style'
import { Underline } from '@tiptap/extension-underline'
import { Dropcursor, Placeholder, UndoRedo } from '@tiptap/extensions'
import { plainText } from '../export/plainText'
import { fileHandler } from '../files/fileHandler'
import { fileOnWay } from '../files/fileOnWay'
import { enhancedImage } from '../images/enhancedImage'
import { imagePreview } from '../images/imagePreview'
import { instanceContext } from '../instanceContext'
import { link } from '../links/link'
import { aiShortcuts } from './aiShortcuts'
import { blockIndent } from './blockIndent'
import { codeBlock } from './codeBlock'
import { customTextHighlight } from './customTextHighlight'
import { foreignHtml } from './foreignHtml'
import { imageContext } from './imageContext'
import { starterKit, withStrictRules } from './keepSigns'
import { markdown } from './markdown'
import { pastedCells } from './pastedCells'
import { superscriptNotation } from './superscriptNotation'
import { backgroundColor, textColor } from './textColors'
import { textSelectionHighlight } from './textSelectionHighlight'
import { wholeLines } from './wholeLines'

/** All that a document can hold, and what one can do with it. */
export const createEditorExtensions = (): Extensions => [
  instanceContext,
  // the later ones get what is pasted first
  wholeLines,
  markdown,
  superscriptNotation.configure({ HTMLAttributes: { class: 'superscript-notation' } }),
  starterKit.configure({
    codeBlock: false,
    dropcursor: false,
    link: false,
    underline: false,
    undoRedo: false,
    paragraph: { HTMLAttributes: { class: 'custom-paragraph' } },
  }),
  codeBlock,
  Dropcursor.configure({ color: 'var(--ui-accent)' }),
  Placeholder.configure({
    emptyEditorClass: 'is-editor-empty',
    placeholder: '撰写任何内容......',
    showOnlyWhenEditable: false,
    includeChildren: true,
  }),
  Underline,
  link,
  UndoRedo.configure({ depth: 100, newGroupDelay: 500 }),
  withStrictRules(Highlight).configure({ HTMLAttributes: { class: 'text-highlight' } }),
  TextAlign.configure({ types: ['heading', 'paragraph'], alignments: ['left', 'center', 'right', 'justify'] }),
  enhancedImage.configure({ allowBase64: true, HTMLAttributes: { class: 'editable-image' } }),
  imageContext.configure({ contextNodeCount: 6 }),
  imagePreview,
  plainText,
  foreignHtml,
  fileOnWay,
  TableKit.configure({ table: { resizable: true, HTMLAttributes: { class: 'prosemirror-table' } } }),
  pastedCells,
  fileHandler, // takes files before the table, and makes the HTML shorter
  textSelectionHighlight,
  customTextHighlight,
  blockIndent,
  TextStyle,
  textColor,
  backgroundColor,
  aiShortcuts,
]
