import type { Editor } from '@tiptap/core'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { articleOf } from '../document/articleOf'
import { contextOf } from '../document/instanceContext'
import type { EditorAction, EditorBaseParam } from '../records'
import { createVedrixServices } from '../service/createVedrixServices'
import css from './AIEditor.module.css'
import { ChatPanel } from './ChatPanel'
import { DocumentColumn } from './DocumentColumn'
import { EditorChat } from './EditorChat'
import { AIEditorContext } from './useAIEditor'

export interface AIEditorProps {
  businessId: number
  /** The conversation that the editor works for. */
  baseParam: EditorBaseParam
  onAction?: EditorAction
  className?: string
}

/** The writing editor: the assistant, and beside it the document. */
export function AIEditor({ businessId, baseParam, onAction, className = '' }: AIEditorProps) {
  const [editor, setEditor] = useState<Editor | null>(null)
  const [services] = useState(() => createVedrixServices({ businessId, baseParam }))
  const [chat] = useState(() => new EditorChat({ chatId: baseParam.chatId, service: services.chatApiService }))
  useEffect(() => {
    void chat.load()
    return () => chat.dispose()
  }, [chat])

  const handleCreate = useCallback(
    (created: Editor) => {
      contextOf(created).set({ ...baseParam, services, onAction })
      chat.writeInto(articleOf(created))
      setEditor(created)
    },
    [baseParam, services, onAction, chat],
  )
  const value = useMemo(() => ({ chat, services, editor }), [chat, services, editor])
  return (
    <AIEditorContext value={value}>
      <div className={`${css.editor} ${className}`}>
        <ChatPanel />
        <DocumentColumn onCreate={handleCreate} onClose={() => void onAction?.('editor_closed')} />
      </div>
    </AIEditorContext>
  )
}
