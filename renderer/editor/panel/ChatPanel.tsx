import { useCallback, useRef } from 'react'
import { ComposerBox } from '../../shell/ui/composer/ComposerBox'
import { ComposerInput } from '../../shell/ui/composer/ComposerInput'
import { SendStopButton } from '../../shell/ui/composer/SendStopButton'
import css from './AIEditor.module.css'
import { MessageList } from './list/MessageList'
import { useAIEditor } from './useAIEditor'
import { tellRefusal, useMessageActions } from './useMessageActions'
import { useChatState } from './useChatState'

/** The conversation beside the document. */
export function ChatPanel() {
  const { chat } = useAIEditor()
  const isAnswering = useChatState(chat, (state) => state.isAnswering)
  const field = useRef<HTMLTextAreaElement>(null)
  const send = (): void => {
    const input = field.current
    if (!input?.value.trim()) return
    const refusal = chat.ask({ text: input.value.trim() })
    if (refusal) tellRefusal(refusal)
    else input.value = ''
  }
  const showDocument = useCallback((fileId: string) => chat.show(fileId), [chat])
  const handleAction = useMessageActions()
  return (
    <section className={css.chat} aria-label="AI写作">
      <MessageList onFileIdChange={showDocument} onMessageAction={handleAction} />
      <ComposerBox
        isAnswering={isAnswering}
        actions={<SendStopButton answering={isAnswering} onSend={send} onStop={() => chat.stop()} />}
      >
        <ComposerInput ref={field} aria-label="输入消息..." placeholder="输入消息..." onSubmit={send} />
      </ComposerBox>
    </section>
  )
}
