import type { Editor } from '@tiptap/core'
import { articleOf } from '../document/articleOf'

/**
 * Whoever opens a document can write in it at once: the field for questions has the focus until it is there. Not if
 * something was pressed or typed meanwhile. Returns what ends that.
 */
export function beginInText(editor: Editor): () => void {
  const waiting = new AbortController()
  const { signal } = waiting
  const stop = (): void => waiting.abort()
  document.addEventListener('pointerdown', stop, { signal, capture: true })
  document.addEventListener('keydown', stop, { signal, capture: true })
  const end = articleOf(editor).store.subscribe(({ phase, fileId }) => {
    if (phase === 'streaming') stop()
    if (phase !== 'open' || !fileId || signal.aborted) return
    stop()
    editor.commands.focus('start')
  })
  return () => {
    stop()
    end()
  }
}
