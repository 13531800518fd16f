/*
 * Shows the conversation's name, its messages and the field for the next question. Files dropped
 * anywhere on the panel go to the draft as attachments, and a document chosen in the message list
 * is shown through the chat.
 */
import { useCallback, useRef } from 'react'
import { Icon } from '../../shell/ui/marks/Icon'
import css from './ChatPanel.module.css'
import { ChatInput } from './input/ChatInput'
import { MessageList } from './list/MessageList'
import { useAIEditor } from './useAIEditor'
import { useChatState } from './useChatState'
import { useDrops } from './useDrops'
import { useMessageActions } from './useMessageActions'

/** The conversation beside the document. */
export function ChatPanel({ isResume }: { isResume: boolean }) {
  const { chat, draft } = useAIEditor()
  // The name may be missing, empty or no string at all; each of these falls back to the title of a
  // new conversation.
  const name = useChatState(chat, ({ chatName }) => typeof chatName === 'string' && chatName) || '新建对话'
  const column = useRef<HTMLElement>(null)
  const isDropping = useDrops(column, (files) => draft.attach(files))
  // Keeps its identity as long as the chat is the same, so the list gets no new function at each
  // render.
  const showDocument = useCallback((fileId: string) => chat.show(fileId), [chat])
  return (
    <section ref={column} className={css.panel} aria-label="写作助手">
      <header className={css.header}>
        <strong title={name}>{name}</strong>
        <small>@ 内容由AI生成，仅供参考</small>
      </header>
      <MessageList onFileIdChange={showDocument} onMessageAction={useMessageActions()} />
      <div className={css.input}>
        <ChatInput isResume={isResume} />
        {isDropping && (
          <p className={css.drop}>
            <Icon name="up" size={20} />
            拖拽文件到此处上传
          </p>
        )}
      </div>
    </section>
  )
}
