import type { ReactNode } from 'react'
import type { NewLineTurn } from '../../records'

export type FeedbackKind = 'like' | 'dislike'

export interface TurnFeedback {
  open: (turn: NewLineTurn, kind: FeedbackKind) => void
  /** The dialog. */
  element: ReactNode
  /** Ratings given here, by the answer's sid: 1 liked, 2 disliked. */
  statuses: ReadonlyMap<string, 1 | 2>
}

export function useTurnFeedbackModal(): TurnFeedback {
  return { open: () => {}, element: null, statuses: new Map() }
}
