/*
 * Keeps an auto-scroller on the editor's scroll area while the article's phase is "streaming", and
 * drops it when the phase changes or the caller ends it.
 */
import type { Editor } from '@tiptap/core'
import { articleOf } from '../document/articleOf'
import { createAutoScroller } from './createAutoScroller'

/** The document moves along while the assistant writes in it. Returns what ends that. */
export function followWriting(editor: Editor): () => void {
  let scroller: ReturnType<typeof createAutoScroller> | undefined
  const article = articleOf(editor)
  const follow = (): void => {
    const { phase } = article.state
    const area = document.getElementById('zelv-editor-body')
    // The store can report many changes during one stream. Keeping the scroller that exists
    // preserves its memory that the reader has scrolled away; a new one would follow again.
    if (phase === 'streaming' && area) scroller ??= createAutoScroller(area, editor.view.dom)
    else if (phase !== 'streaming') {
      scroller?.stop()
      scroller = undefined
    }
  }
  // A stream may be running already, and the subscription tells only of later changes.
  follow()
  const end = article.store.subscribe(follow)
  return () => {
    scroller?.stop()
    end()
  }
}
