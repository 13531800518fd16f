import type { ChainedCommands, Editor } from '@tiptap/core'
import { focusOn } from '../cursor'

/** Changes the text, which has the focus then. */
export function run(editor: Editor, change: (chain: ChainedCommands) => ChainedCommands): boolean {
  focusOn(editor)
  return change(editor.chain()).run()
}
