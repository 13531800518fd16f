/** Where features join the side panel. These are only the forms: `panelPlaces.ts` fills them. */
import type { ComponentType, RefObject } from 'react'
import type { AnswerPlaces } from '../../answers'
import type { VoiceInput } from '../../speech'
import type { AiChatPanel } from './AiChatPanel'

interface ToolProps {
  panel: AiChatPanel
  /** Its value is the text of the question. */
  input: RefObject<HTMLTextAreaElement | null>
  /** The voice input puts itself here, so that a send can stop it. */
  voice: RefObject<VoiceInput | null>
  disabled: boolean
}

export interface PanelPlaces {
  answers: AnswerPlaces
  /** In the ask box, beside the send button. */
  tools: readonly ComponentType<ToolProps>[]
}
