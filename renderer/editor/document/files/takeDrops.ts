/*
 * Listens on an area for drops and hands their files to the editor's uploads, until the returned
 * function is called.
 */
import type { Editor } from '@tiptap/core'
import { editorMessage } from '../../service/editorMessage'
import { uploadsOf } from './fileHandler'

/** Files dropped beside the text go to its end. */
export function takeDrops(area: HTMLElement, editor: Editor): () => void {
  const handleDrop = (event: DragEvent): void => {
    const files = [...(event.dataTransfer?.files ?? [])]
    // Drops that another handler has already prevented, or that carry no files, keep their course.
    if (event.defaultPrevented || files.length === 0) return
    event.preventDefault()
    if (!editor.isEditable) return void editorMessage.info('文档还不能编辑，请稍后再放入文件')
    uploadsOf(editor).add(files, editor.state.doc.content.size)
  }
  area.addEventListener('drop', handleDrop)
  return () => area.removeEventListener('drop', handleDrop)
}
