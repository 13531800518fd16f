import type { EditorEvents } from '@tiptap/core'
import { NodeSelection } from '@tiptap/pm/state'
import { useCallback, useEffect, useRef } from 'react'
import { copyFormats, copyPureText } from '../../markdown'
import type { ChatPicture, EditorChatMessage } from '../chat/EditorChatMessage'
import { focusOn } from '../document/cursor'
import { clearSelection, insertBehind, replaceSelection, SEVERAL_CELLS } from '../document/edits'
import { editorMessage } from '../service/editorMessage'
import { getMessageCopyText, getMessageImages, getMessageInsertText } from './list/messageActions'
import { findExchange } from './messageList'
import { tellRefusal } from './tellRefusal'
import { useAIEditor } from './useAIEditor'

async function copyMessage(message: EditorChatMessage): Promise<void> {
  const text = getMessageCopyText(message)
  const isPlain = message.metadata.ui?.enableMarkdown === false
  if (isPlain ? copyFormats({ 'text/plain': text }) : await copyPureText(text))
    editorMessage.success('内容已复制到剪贴板')
  else editorMessage.error('复制失败，请重试')
}

/** Does what the reader chooses on a message. */
export function useMessageActions(): (messageId: string, action: string, payload?: unknown) => void {
  const { chat, editor } = useAIEditor()
  /** When the user has selected something. What undo brings back was selected before. */
  const selectedAt = useRef(0)
  useEffect(() => {
    const note = ({ transaction }: EditorEvents['selectionUpdate']): void => {
      if (!transaction.docChanged && !transaction.selection.empty) selectedAt.current = Date.now()
    }
    editor?.on('selectionUpdate', note)
    return () => void editor?.off('selectionUpdate', note)
  }, [editor])
  return useCallback(
    (messageId, action, payload) => {
      const message = chat.state.messages.find(({ id }) => id === messageId)
      if (!message) return
      if (action === 'regenerate') tellRefusal(chat.regenerate(messageId))
      if (action === 'copy') void copyMessage(message)
      if (action === 'insert') {
        if (!editor?.isEditable) return tellRefusal('文档现在不能编辑')
        const { messages } = chat.state
        const { selection } = editor.state
        const text = getMessageInsertText(message, payload as ChatPicture | undefined)
        const question = findExchange(messages, messageId)?.question
        const last = messages.findLast(({ role }) => role === 'user')
        const { quote, articleImageUrl } = question?.metadata ?? {}
        // drawn for a text, it may take the place of an older picture
        const isForText = quote && getMessageImages(message).length > 0 && !(selection instanceof NodeSelection)
        const isBeside = articleImageUrl || isForText
        // nothing was selected since the last question was asked: only that is about the selection
        const isOfLast = last && selectedAt.current < last.timestamp.getTime()
        if (isOfLast && question !== last && !isBeside && !selection.empty) clearSelection(editor)
        if (!(isBeside ? insertBehind : replaceSelection)(editor, text)) tellRefusal(SEVERAL_CELLS)
        // while a button has the focus, letters go to where the cursor was before
        else focusOn(editor)
      }
    },
    [chat, editor],
  )
}
