import type { Editor, EditorEvents } from '@tiptap/core'
import { NodeSelection } from '@tiptap/pm/state'
import { useCallback, useEffect, useRef } from 'react'
import { copyFormats, copyPureText } from '../../markdown'
import type { ChatPicture, EditorChatMessage } from '../chat/EditorChatMessage'
import { focusOn } from '../document/cursor'
import { clearSelection, insertBehind, replaceSelection, SEVERAL_CELLS } from '../document/edits'
import { editorMessage } from '../service/editorMessage'
import { getMessageCopyText, getMessageImages, getMessageInsertText } from './list/messageActions'
import { findExchange, type Messages } from './messageList'
import { tellRefusal } from './tellRefusal'
import { useAIEditor } from './useAIEditor'

async function copyMessage(message: EditorChatMessage): Promise<void> {
  const text = getMessageCopyText(message)
  const isPlain = message.metadata.ui?.enableMarkdown === false
  if (isPlain ? copyFormats({ 'text/plain': text }) : await copyPureText(text))
    editorMessage.success('内容已复制到剪贴板')
  else editorMessage.error('复制失败，请重试')
}

/**
 * In place of what is selected, if the answer is about that, or the user has selected it since the last question. A picture
 * that was drawn for a text, or after another picture, comes behind that.
 * @param selectedAt when the user has selected something last
 * @param picture the one that was chosen among several
 */
function insertAnswer(
  editor: Editor,
  messages: Messages,
  answer: EditorChatMessage,
  selectedAt: number,
  picture?: ChatPicture,
): boolean {
  const { selection } = editor.state
  const text = getMessageInsertText(answer, picture)
  const question = findExchange(messages, answer.id)?.question
  const { quote, articleImageUrl } = question?.metadata ?? {}
  // drawn for a text, it may take the place of an older picture
  const isForText = quote && getMessageImages(answer).length > 0 && !(selection instanceof NodeSelection)
  if (articleImageUrl || isForText) return insertBehind(editor, text)
  const last = messages.findLast(({ role }) => role === 'user')
  const isOfLast = last && selectedAt < last.timestamp.getTime()
  if (isOfLast && question !== last && !selection.empty) clearSelection(editor)
  return replaceSelection(editor, text)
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
        const picture = payload as ChatPicture | undefined
        const isInserted = insertAnswer(editor, chat.state.messages, message, selectedAt.current, picture)
        if (!isInserted) tellRefusal(SEVERAL_CELLS)
        // while a button has the focus, letters go to where the cursor was before
        else focusOn(editor)
      }
    },
    [chat, editor],
  )
}
