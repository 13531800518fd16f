/*
 * Draws the close button and runs closing: a press asks the article whether it may close, and only
 * a yes sends 'editor_closed' to the onAction of the editor's context. While isSaving is set the
 * button is disabled, so a second press can't start another round.
 */
import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import { articleOf } from '../articleOf'
import { contextOf } from '../instanceContext'
import { type ButtonSize, ToolbarButton } from './ToolbarButton'

/** Saves and closes. What can't be saved is never lost without a question. */
export function CloseEditorButton({ editor, buttonSize }: { editor: Editor; buttonSize?: ButtonSize }) {
  const [isSaving, setSaving] = useState(false)
  const saveAndClose = async (): Promise<void> => {
    const article = articleOf(editor)
    const { onAction } = contextOf(editor).get()
    setSaving(true)
    const mayClose = await article.mayClose(() => setSaving(false))
    // The editor may have been destroyed during the await; then nobody is told.
    if (mayClose && !editor.isDestroyed) void onAction?.('editor_closed')
  }
  return (
    <ToolbarButton
      icon="close"
      title={isSaving ? '保存中...' : '关闭'}
      buttonSize={buttonSize}
      disabled={isSaving}
      onClick={() => void saveAndClose()}
    />
  )
}
