import type { Editor } from '@tiptap/core'
import { useState } from 'react'
import { popups } from '../../../shell/popups'
import { articleOf } from '../articleOf'
import { contextOf } from '../instanceContext'
import { type ButtonSize, ToolbarButton } from './ToolbarButton'

/** Saves and closes. What can't be saved is never lost without a question. */
export function CloseEditorButton({ editor, buttonSize }: { editor: Editor; buttonSize?: ButtonSize }) {
  const [isSaving, setSaving] = useState(false)
  const close = (): void => void contextOf(editor).get().onAction?.('editor_closed')

  const saveAndClose = async (): Promise<void> => {
    const article = articleOf(editor)
    setSaving(true)
    const saved = await article.save()
    setSaving(false)
    if (saved || !article.isUnsaved) return close()
    popups.modal.confirm({
      title: '确认关闭编辑器',
      content: <span style={{ whiteSpace: 'pre-line' }}>{LOSS}</span>,
      cancelText: '取消',
      okText: '仍要关闭',
      okButtonProps: { danger: true },
      autoFocusButton: 'cancel',
      onOk: () => {
        article.forget()
        close()
      },
    })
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

const LOSS = '保存失败: 保存时出现未知错误\n\n是否仍要关闭编辑器？未保存的内容将丢失。'
