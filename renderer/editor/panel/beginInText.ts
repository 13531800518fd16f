import type { Editor } from '@tiptap/core'
import { articleOf } from '../document/articleOf'
import { focusOn } from '../document/cursor'

/**
 * Whoever opens a document can write in it at once: the field for questions has the focus until it is there. Not if
 * something was pressed or typed meanwhile. Returns what ends that.
 */
export function beginInText(editor: Editor): () => void {
  const waiting = new AbortController()
  const { signal } = waiting
  const stop = (): void => waiting.abort()
  for (const type of ['pointerdown', 'keydown', 'beforeinput'])
    document.addEventListener(type, stop, { signal, capture: true })
  const begin = (): void => {
    if (signal.aborted) return
    stop()
    focusOn(editor, 'start')
  }
  const end = articleOf(editor).store.subscribe(({ phase, fileId }) => {
    if (phase === 'streaming') stop()
    if (phase === 'open' && fileId) requestAnimationFrame(begin)
  })
  return () => {
    stop()
    end()
  }
}
