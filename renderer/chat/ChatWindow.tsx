import { useState } from 'react'
import { ChatComposer } from './page/ChatComposer'
import { useChatPage } from './page/useChatPage'
import type { ChatWindowProps } from './send/chatWindowProps'
import { GeneralChatConversation } from './view'

/** The chat page: the open conversation with its composer. */
export function ChatWindow(props: ChatWindowProps) {
  const page = useChatPage(props)
  const [composer] = useState(() => <ChatComposer page={page} />)
  return <GeneralChatConversation session={page.session} composer={composer} />
}
