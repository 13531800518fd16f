import { createContext } from 'react'
import type { ConversationSlots } from '../timeline/slots'

/**
 * What the chat page draws beside questions and answers. It changes with every state of the page, and through the
 * context only these pieces are drawn again, not the answers around them.
 */
export const PageSlots = createContext<Omit<ConversationSlots, 'onCodeClick'>>({})
