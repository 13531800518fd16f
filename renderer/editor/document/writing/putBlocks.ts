import type { Node } from '@tiptap/pm/model'
import type { EditorView } from '@tiptap/pm/view'
import { followText } from '../cursor'

/**
 * Puts blocks in place of all from a top block on and answers the index behind them. Equal ones stay as they are, so that
 * what is written twice doesn't move.
 * @param isLast whether the document ends with them
 */
export function putBlocks(view: EditorView, index: number, blocks: readonly Node[], isLast: boolean): number {
  const { doc, selection, tr } = view.state
  let same = 0
  while (index + same < doc.childCount && blocks[same]?.eq(doc.child(index + same))) same++
  const isChanged = same < blocks.length || (isLast && index + same < doc.childCount)
  const at = doc.children.slice(0, index + same).reduce((sum, { nodeSize }) => sum + nodeSize, 0)
  if (isChanged) {
    tr.replaceWith(at, doc.content.size, blocks.slice(same)).setMeta('addToHistory', false)
    tr.setMeta('preventAutolink', true) // looking for addresses is for what is typed
    // else it would go behind the new blocks
    tr.setSelection(followText(selection, doc, tr))
    view.dispatch(tr)
  }
  return index + blocks.length
}
