/** Where features join the side panel: a line in a list. */
import type { ComponentType } from 'react'
import type { AnswerPlaces } from '../../conversation'
import type { AiChatPanel } from './AiChatPanel'

export const places: {
  answers: AnswerPlaces
  /** In the ask box, beside the send button. */
  tools: readonly ComponentType<{ panel: AiChatPanel }>[]
} = { answers: { above: [], instead: [], below: [], actions: [] }, tools: [] }
