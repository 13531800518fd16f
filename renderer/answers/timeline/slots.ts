import type { MouseEvent, ReactNode } from 'react'
import type { ChatAnswerRecord, ChatQuestionRecord, NewLineTurn } from '../../conversation'

/** What the chat page puts beside questions and answers. Each is called again only for what is near the screen. */
export interface ConversationSlots {
  /** Under a finished answer. */
  renderActions?: (turn: NewLineTurn) => ReactNode
  /** Under an answer that is being given; `text` is what has come of it. */
  renderStreamingActions?: (text: string) => ReactNode
  /** Before a question, while answers are chosen for sharing. */
  renderRequestSelection?: (turn: NewLineTurn) => ReactNode
  /** The same before the question of an older answer. */
  renderLegacySelection?: (answer: ChatAnswerRecord) => ReactNode
  /** Under an answer of the older protocol; `index` is its place in `mergedList`. */
  renderLegacyActions?: (record: ChatAnswerRecord, index: number) => ReactNode
  /** In place of such an answer's text; the running one has the place -1, before its question. */
  renderLegacyAnswer?: (record: ChatAnswerRecord, index: number, running: boolean) => ReactNode
  /** In place of a question's text. */
  renderRequestContent?: (request: ChatQuestionRecord) => ReactNode
  /** Stands where an answer will come. */
  waitingText?: string
  /** Stands above the pages that a search answer draws on. */
  sourcesTitle?: (count: number) => string
  /** A click anywhere in an answer. */
  onCodeClick?: (event: MouseEvent<HTMLElement>) => void
}
