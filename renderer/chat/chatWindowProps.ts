import type { ChatPage } from './ChatPage'
import type { ChatPlaces } from './places'

/** Asks in the conversation that was begun for it, in place of the text alone. */
export type AskThere = (page: ChatPage) => Promise<void>

export interface IncomingQuestion {
  id: number
  text: string
  ask?: AskThere
}

/** What the desk gives its chat page. */
export interface ChatWindowProps {
  /** What other rooms add to the page. */
  places?: ChatPlaces
  /** Asked once in the new conversation. */
  incomingQuestion: IncomingQuestion | null
  onIncomingConsumed: () => void
  /** A text for the composer. */
  newPrompt: string
  setParentPrompt: () => void
  /** Begins with the question, if there is one. False: refused, because an answer is running. */
  createNewDialog: (question?: string, ask?: AskThere) => boolean
}
