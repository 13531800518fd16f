import type { ChatPlaces } from './places'

/** What the desk gives its chat page. */
export interface ChatWindowProps {
  /** What other rooms add to the page. */
  places?: ChatPlaces
  /** Asked once in the new conversation. */
  incomingQuestion: { id: number; text: string } | null
  onIncomingConsumed: () => void
  /** A text for the composer. */
  newPrompt: string
  setParentPrompt: () => void
  /** Begins with the question, if there is one. False: refused, because an answer is running. */
  createNewDialog: (question?: string) => boolean
}
