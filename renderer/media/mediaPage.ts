import { createContext, useContext, useEffect, useRef, useState } from 'react'
import type { ChatPage } from '../chat'
import { firstText } from '../conversation'
import { onceIdle } from '../conversationList'

/** The chat over which a dialog stands. Absent where answers are only read. */
export const MediaPageContext = createContext<ChatPage | undefined>(undefined)

/** The conversation that gets new films. It stays the same, whatever is opened meanwhile. */
export interface FilmTarget {
  chatId: string
  /** Of its last answer. */
  getLastSid: () => string
  /** Resolves when nothing is being answered. False: the dialog was closed meanwhile. */
  waitForTurn: () => Promise<boolean>
  /** Shows what the service has of it, if it is still open. */
  reload: () => Promise<void>
}

const whenIdle = (): Promise<void> => new Promise((resolve) => void onceIdle(resolve))

export function useFilmTarget(): FilmTarget {
  const page = useContext(MediaPageContext)
  const isOpen = useRef(false)
  useEffect(() => {
    isOpen.current = true
    return () => void (isOpen.current = false)
  }, [])
  const [target] = useState(() => {
    if (!page) throw new Error('Films are made in the chat')
    const { session } = page
    const { chatId } = session.state
    return {
      chatId,
      getLastSid: () => firstText(session.state.mergedList.find(({ origin }) => origin === 'resp')?.sid),
      waitForTurn: async () => {
        await whenIdle()
        return isOpen.current
      },
      reload: async () => {
        await whenIdle() // an answer that is coming belongs to the newest question on the screen
        if (session.state.chatId === chatId) await page.reload()
      },
    }
  })
  return target
}
