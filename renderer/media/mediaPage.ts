import { createContext, useContext, useState } from 'react'
import type { ChatPage } from '../chat'
import { firstText } from '../conversation'

/** The chat over which a dialog stands. Absent where answers are only read. */
export const MediaPageContext = createContext<ChatPage | undefined>(undefined)

/** The conversation that gets new films. It stays the same, whatever is opened meanwhile. */
export interface FilmTarget {
  chatId: string
  /** Of its last answer. */
  getLastSid: () => string
  /** Shows what the service has of it, if it is still open. */
  reload: () => Promise<void>
}

export function useFilmTarget(): FilmTarget {
  const page = useContext(MediaPageContext)
  const [target] = useState(() => {
    if (!page) throw new Error('Films are made in the chat')
    const { session } = page
    const { chatId } = session.state
    return {
      chatId,
      getLastSid: () => firstText(session.state.mergedList.find(({ origin }) => origin === 'resp')?.sid),
      reload: async () => {
        if (session.state.chatId === chatId) await page.reload()
      },
    }
  })
  return target
}
