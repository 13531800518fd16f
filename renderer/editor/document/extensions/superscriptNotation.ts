/*
 * Turns the stock superscript into a mark with its own name and commands, and watches the document
 * for its written form. After each change, the plugin looks through the top-level blocks that it
 * hasn't read yet and replaces every "[^…^]" outside of code by raised text between two invisible
 * signs. All replacements of one pass go into a single appended transaction.
 */
import { Superscript } from '@tiptap/extension-superscript'
import type { Node } from '@tiptap/pm/model'
import { Plugin, PluginKey } from '@tiptap/pm/state'

declare module '@tiptap/core' {
  interface Commands<ReturnType> {
    superscriptNotation: {
      setSuperscriptNotation: () => ReturnType
      toggleSuperscriptNotation: () => ReturnType
      unsetSuperscriptNotation: () => ReturnType
    }
  }
}

const NOTATION = /\[\^([^[]+?)\^\]/g
/** Lets the cursor stand outside of the raised text. */
const EDGE = '\u200B'

/** Raised text. Typed as "[^12^]" it becomes one at once. */
export const superscriptNotation = Superscript.extend({
  name: 'superscriptNotation',
  // The value is the same wherever the mark comes from, so raised text that was typed and raised
  // text that was parsed have equal marks.
  addAttributes: () => ({ 'data-superscript-notation': { default: 'true', parseHTML: () => 'true' } }),
  addCommands() {
    return {
      setSuperscriptNotation:
        () =>
        ({ commands }) =>
          commands.setMark(this.name),
      toggleSuperscriptNotation:
        () =>
        ({ commands }) =>
          commands.toggleMark(this.name),
      unsetSuperscriptNotation:
        () =>
        ({ commands }) =>
          commands.unsetMark(this.name),
    }
  },
  addKeyboardShortcuts() {
    // The stock shortcut calls `toggleSuperscript`, which is gone with the stock commands.
    return { 'Mod-.': () => this.editor.commands.toggleSuperscriptNotation() }
  },
  addProseMirrorPlugins() {
    const { type } = this
    // blocks never change: each is read once
    const read = new WeakSet<Node>()
    return [
      new Plugin({
        key: new PluginKey('superscriptNotation'),
        appendTransaction(transactions, _old, { doc, schema, tr }) {
          if (!transactions.some(({ docChanged }) => docChanged)) return null
          doc.forEach((block, start) => {
            if (read.has(block)) return
            read.add(block)
            if (!block.textContent.includes('[^')) return
            block.descendants((node, at, parent) => {
              if (!node.isText || parent?.type.spec.code || node.marks.some((mark) => mark.type.name === 'code')) return
              for (const { 0: all, 1: inner = '', index } of node.text!.matchAll(NOTATION)) {
                // Earlier replacements move the later ones. In "[^1^] [^2^]" at the start of the
                // document, the first shrinks from 5 signs to 3, so the second is found at 7 but
                // replaced at 5.
                const from = tr.mapping.map(start + 1 + at + index)
                const raised = schema.text(inner, type.create().addToSet(node.marks))
                const edge = schema.text(EDGE, node.marks)
                tr.replaceWith(from, from + all.length, [edge, raised, edge])
              }
            })
          })
          // What is typed next is not to be raised.
          return tr.docChanged ? tr.removeStoredMark(type) : null
        },
      }),
    ]
  },
})
