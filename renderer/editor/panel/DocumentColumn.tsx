/*
 * Shows the document's page once the chat knows which document belongs to the conversation. Until
 * then there is a bar to close the editor, with a loading view or, after a failed history, a
 * notice whose button loads it again.
 */
import type { Editor } from '@tiptap/core'
import { useEffect, useState } from 'react'
import { IconButton } from '../../shell/ui/marks/IconButton'
import { StateNotice } from '../../shell/ui/page/StateNotice'
import { EditorLoadingView, EditorPage } from '../document/EditorPage'
import type { AIConfig } from '../records'
import css from './AIEditor.module.css'
import { beginInText } from './beginInText'
import { knowsDocument } from './EditorChat'
import { followWriting } from './followWriting'
import { useAIEditor } from './useAIEditor'
import { useChatState } from './useChatState'

interface DocumentColumnProps {
  aiConfig: AIConfig
  onCreate: (editor: Editor) => void
  onClose: () => void
}

/** The document, as soon as it is known which one the conversation has. */
export function DocumentColumn({ aiConfig, onCreate, onClose }: DocumentColumnProps) {
  const { chat, draft, editor } = useAIEditor()
  const isKnown = useChatState(chat, knowsDocument)
  const hasFailed = useChatState(chat, ({ history }) => history === 'failed')
  const [isOpen, setOpen] = useState(isKnown)
  // Goes one way only: once open, the page stays, even if the chat should later cease to know its
  // document. Setting the state while rendering spares a pass that still shows the loading view.
  if (isKnown && !isOpen) setOpen(true)
  useEffect(() => (editor ? followWriting(editor) : undefined), [editor])
  // The draft is read when the editor arrives, without following it: a text already waiting there
  // keeps beginInText from running.
  useEffect(() => (editor && !draft.state.text ? beginInText(editor) : undefined), [editor, draft])
  return (
    <div className={css.document}>
      {isOpen ? (
        <EditorPage aiConfig={aiConfig} onEditorCreate={onCreate} />
      ) : (
        <>
          <div className={css.bar}>
            <IconButton icon="close" label="关闭" onClick={onClose} />
          </div>
          {hasFailed ? (
            <StateNotice
              kind="failed"
              title="没能打开文档"
              action={{ label: '重试', onClick: () => void chat.load() }}
            />
          ) : (
            <EditorLoadingView />
          )}
        </>
      )}
    </div>
  )
}
