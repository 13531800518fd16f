/*
 * Stores an indentation level from 0 to 8 on blocks, reads and writes it as `data-indent`, and
 * changes it through commands and keys. The commands and `indentState`, which tells whether a
 * change is possible, find their blocks through the same search, so the two agree. Levels are
 * plain node attributes, so they are part of the document.
 */
import { type Editor, Extension } from '@tiptap/core'
import type { Node } from '@tiptap/pm/model'
import { type EditorState, TextSelection, type Transaction } from '@tiptap/pm/state'
import { indentLevel } from '../indentLevel'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    blockIndent: {
      indent: () => ReturnType
      outdent: () => ReturnType
      setIndent: (level: number) => ReturnType
      unsetIndent: () => ReturnType
    }
  }
}

const TYPES = ['paragraph', 'heading', 'listItem', 'blockquote']
const MOST = 8

/** Blocks that the selection touches, with those around them. A list item is indented as a whole. */
function indentable({ doc, selection }: EditorState | Transaction): { node: Node; at: number }[] {
  const found: { node: Node; at: number }[] = []
  // Selected cells are a range each. The search goes on into children, so a quote and the
  // paragraphs in it are both found.
  for (const { $from, $to } of selection.ranges)
    doc.nodesBetween($from.pos, $to.pos, (node, at, parent) => {
      const isInItem = node.type.name === 'paragraph' && parent?.type.name === 'listItem'
      if (TYPES.includes(node.type.name) && !isInItem) found.push({ node, at })
    })
  return found
}

/**
 * One block with room is enough: levels 8 and 0 together allow both directions.
 */
export function indentState(state: EditorState): { canIndent: boolean; canOutdent: boolean } {
  const levels = indentable(state).map(({ node }) => indentLevel(node))
  return { canIndent: levels.some((level) => level < MOST), canOutdent: levels.some((level) => level > 0) }
}

/** Indents paragraphs, headings, list items and quotes by levels. */
export const blockIndent = Extension.create({
  name: 'blockIndent',
  addGlobalAttributes: () => [
    {
      types: TYPES,
      attributes: {
        indent: {
          default: 0,
          // A paragraph directly in an item reads 0, since the item carries the level; one in a
          // cell keeps its own. Otherwise 12 becomes 8, -3 becomes 0, 2.7 becomes 2, and a missing
          // value 0.
          parseHTML: (element) =>
            element.localName === 'p' && element.closest('li, td, th')?.localName === 'li'
              ? 0
              : Math.min(MOST, Math.max(0, Math.trunc(Number(element.dataset.indent)) || 0)),
          // Level 0 leaves no trace in the HTML.
          renderHTML: ({ indent }) => (indent ? { 'data-indent': indent as number } : {}),
        },
      },
    },
  ],
  addCommands() {
    const change =
      (next: (level: number) => number) =>
      ({ tr, dispatch }: { tr: Transaction; dispatch?: unknown }): boolean => {
        // Blocks already at their limit are left out. If none remains, the command returns false.
        const changed = indentable(tr).filter(({ node }) => next(indentLevel(node)) !== indentLevel(node))
        // Without `dispatch` this is only a question, and the transaction stays untouched. Setting
        // attributes moves no positions, so those found before remain valid.
        if (dispatch) for (const { node, at } of changed) tr.setNodeAttribute(at, 'indent', next(indentLevel(node)))
        return changed.length > 0
      }
    return {
      indent: () => change((level) => Math.min(MOST, level + 1)),
      outdent: () => change((level) => Math.max(0, level - 1)),
      setIndent: (level) => change(() => Math.min(MOST, Math.max(0, level))),
      unsetIndent: () => change(() => 0),
    }
  },
  // Returning false hands the key on to other handlers. The bracket keys skip the `isOwn` check,
  // so they also work in cells and on selected cells.
  addKeyboardShortcuts() {
    // in cells and code the key has a meaning of its own
    const isOwn = (editor: Editor): boolean =>
      editor.state.selection instanceof TextSelection &&
      !editor.isActive('codeBlock') &&
      (editor.isActive('listItem') || !editor.isActive('table'))
    return {
      // at the last level, too, it stays in the text
      Tab: ({ editor }) => isOwn(editor) && (editor.commands.indent() || true),
      // from the first level it leads out of the text
      'Shift-Tab': ({ editor }) => isOwn(editor) && editor.commands.outdent(),
      'Mod-]': () => this.editor.commands.indent(),
      'Mod-[': () => this.editor.commands.outdent(),
    }
  },
})
