/** Where features join the side panel. These are only the forms: `panelPlaces.ts` fills them. */
import type { ComponentType } from 'react'
import type { AnswerPlaces } from '../../conversation'
import type { AiChatPanel } from './AiChatPanel'

export interface PanelPlaces {
  answers: AnswerPlaces
  /** In the ask box, beside the send button. */
  tools: readonly ComponentType<{ panel: AiChatPanel }>[]
}
