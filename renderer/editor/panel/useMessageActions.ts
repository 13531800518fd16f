import { useCallback } from 'react'
import { copyFormats, copyPureText } from '../../markdown'
import type { ChatPicture, EditorChatMessage } from '../chat/EditorChatMessage'
import { focusOn } from '../document/cursor'
import { replaceSelection, SEVERAL_CELLS } from '../document/edits'
import { editorMessage } from '../service/editorMessage'
import { getMessageCopyText, getMessageInsertText } from './list/messageActions'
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
  return useCallback(
    (messageId, action, payload) => {
      const message = chat.state.messages.find(({ id }) => id === messageId)
      if (!message) return
      if (action === 'regenerate') tellRefusal(chat.regenerate(messageId))
      if (action === 'copy') void copyMessage(message)
      if (action === 'insert') {
        const text = getMessageInsertText(message, payload as ChatPicture | undefined)
        if (!editor?.isEditable) tellRefusal('文档现在不能编辑')
        else if (!replaceSelection(editor, text)) tellRefusal(SEVERAL_CELLS)
        // while a button has the focus, letters go to where the cursor was before
        else focusOn(editor)
      }
    },
    [chat, editor],
  )
}
