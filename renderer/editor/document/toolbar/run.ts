import type { ChainedCommands, Editor } from '@tiptap/core'

/** Changes the text, which has the focus then. At once: the editor's own command gives it a frame later, and loses keys. */
export function run(editor: Editor, change: (chain: ChainedCommands) => ChainedCommands): boolean {
  editor.view.focus()
  return change(editor.chain()).run()
}
