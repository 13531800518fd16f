import { useCallback, useEffect, useMemo, useState } from 'react'
import type { Editor } from '@tiptap/core'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { EditorLoadingView, EditorPage } from '../document/EditorPage'
import { contextOf } from '../document/instanceContext'
import type { EditorAction, EditorBaseParam } from '../records'
import { createVedrixServices, type EditorServices } from '../service/createVedrixServices'
import css from './AIEditor.module.css'
import { findEditorFileId } from './findEditorFileId'

export interface AIEditorProps {
  businessId: number
  /** The conversation that the editor works for. */
  baseParam: EditorBaseParam
  onAction?: EditorAction
  className?: string
}

/** The writing editor with the document of a conversation. */
export function AIEditor({ businessId, baseParam, onAction, className = '' }: AIEditorProps) {
  const services = useMemo(() => createVedrixServices({ businessId, baseParam }), [businessId, baseParam])
  const { fileId, retry } = useConversationFile(services, baseParam.chatId)
  const instanceContext = useMemo(() => ({ baseParam: { ...baseParam, fileId: fileId ?? '' } }), [baseParam, fileId])
  const handleCreate = useCallback(
    (editor: Editor) => contextOf(editor).set({ services, onAction }),
    [services, onAction],
  )
  return (
    <div className={`${css.editor} ${className}`}>
      {typeof fileId === 'string' ? (
        <EditorPage onEditorCreate={handleCreate} instanceContext={instanceContext} />
      ) : (
        <>
          <div className={css.bar}>
            <IconButton icon="close" label="关闭" onClick={() => void onAction?.('editor_closed')} />
          </div>
          {fileId === null ? (
            <StateNotice kind="failed" title="没能打开文档" action={{ label: '重试', onClick: retry }} />
          ) : (
            <EditorLoadingView />
          )}
        </>
      )}
    </div>
  )
}

/** Undefined while it is being looked for, null when that failed, empty if the conversation has none. */
function useConversationFile(services: EditorServices, chatId: string | number) {
  const [fileId, setFileId] = useState<string | null | undefined>(chatId === '' ? '' : undefined)
  const [tries, setTries] = useState(0)
  useEffect(() => {
    let isCurrent = true
    if (chatId !== '')
      void services.chatApiService.getChatHistory(chatId).then(({ success, messages }) => {
        if (isCurrent) setFileId(success ? (findEditorFileId(messages) ?? '') : null)
      })
    return () => void (isCurrent = false)
  }, [services, chatId, tries])
  const retry = (): void => {
    setFileId(undefined)
    setTries(tries + 1)
  }
  return { fileId, retry }
}
