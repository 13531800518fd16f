/** Where features add to the side panel: import the component and put it into its list. */
import type { ComponentType } from 'react'
import type { NewLineTurn } from '../../conversation'
import type { AiChatPanel } from './AiChatPanel'

type OfAnswer = ComponentType<{ panel: AiChatPanel; turn: NewLineTurn }>

export const places: {
  /** Under an answer's text: sources, sound, films. */
  answer: readonly OfAnswer[]
  /** Beside the buttons of an answer. */
  actions: readonly OfAnswer[]
  /** In the ask box, beside the send button. */
  tools: readonly ComponentType<{ panel: AiChatPanel }>[]
} = { answer: [], actions: [], tools: [] }
