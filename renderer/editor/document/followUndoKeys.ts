import type { Editor } from '@tiptap/core'

/**
 * The keys work in the text by themselves. Here they do so for those, too, who have just put something into the text by a
 * button beside it. Fields undo what was typed in them, and dialogs leave the text alone.
 */
export function followUndoKeys(editor: Editor): () => void {
  const handleKey = (event: KeyboardEvent): void => {
    const key = event.key.toLowerCase()
    const isUndo = key === 'z' && !event.shiftKey
    if (event.defaultPrevented || !(event.ctrlKey || event.metaKey) || !(isUndo || key === 'z' || key === 'y')) return
    const target = event.target as Element
    if (target.closest('input, textarea, [contenteditable=true]') || !editor.isEditable) return
    const text = editor.view.dom
    if (text.closest('[inert]') || target.closest('[role=dialog]')?.contains(text) === false) return
    event.preventDefault()
    if (isUndo) editor.commands.undo()
    else editor.commands.redo()
  }
  document.addEventListener('keydown', handleKey)
  return () => document.removeEventListener('keydown', handleKey)
}
