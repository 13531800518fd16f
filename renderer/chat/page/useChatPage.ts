/*
 * Gives a component one ChatPage that lives as long as it is mounted, and ties it to the chosen
 * conversation. A change of currentChatId leaves the old conversation before the new one opens.
 */
import { getDefaultStore } from 'jotai'
import { useEffect, useLayoutEffect, useState } from 'react'
import { currentChatId } from '../../shell/atoms'
import { ChatPage } from '../send/ChatPage'
import type { ChatWindowProps } from '../send/chatWindowProps'
import { loadDeviceGuard } from '../send/deviceGuard'
import { leaveConversation, openConversation } from '../send/openConversation'
import { mirrorChat } from './mirrorChat'

const atoms = getDefaultStore()

export function useChatPage(desk: ChatWindowProps): ChatPage {
  const [page] = useState(() => new ChatPage(desk))
  // Without a dependency list this runs after every render, so the page has the latest props, and
  // it stands first so that they are set before followChoice opens anything.
  useLayoutEffect(() => void (page.desk = desk))
  useLayoutEffect(() => followChoice(page), [page])
  useEffect(() => {
    // a question without it goes all the same
    loadDeviceGuard().catch((error: unknown) => console.warn('The device guard did not load', error))
  }, [])
  return page
}

/** Shows whatever conversation is chosen, and leaves it with the page. */
function followChoice(page: ChatPage): () => void {
  const endMirror = mirrorChat(page.session)
  const open = (): void => {
    const chatId = String(atoms.get(currentChatId))
    if (chatId === page.session.state.chatId) return
    leaveConversation(page)
    openConversation(page, chatId)
  }
  // The subscription reports later changes only, so the present choice is opened by hand.
  open()
  const end = atoms.sub(currentChatId, open)
  return () => {
    end()
    leaveConversation(page)
    endMirror()
  }
}
