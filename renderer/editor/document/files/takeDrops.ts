import type { Editor } from '@tiptap/core'
import { uploadsOf } from './fileHandler'

/** Files dropped beside the text go to its end. */
export function takeDrops(area: HTMLElement, editor: Editor): () => void {
  const handleDrop = (event: DragEvent): void => {
    const files = [...(event.dataTransfer?.files ?? [])]
    if (event.defaultPrevented || files.length === 0 || !editor.isEditable) return
    event.preventDefault()
    uploadsOf(editor).add(files, editor.state.doc.content.size)
  }
  area.addEventListener('drop', handleDrop)
  return () => area.removeEventListener('drop', handleDrop)
}
