/** Where features add to the side panel: import the component and put it into its list. */
import type { ComponentType } from 'react'
import type { AiChatPanel } from './AiChatPanel'

export const places: {
  /** In the ask box, beside the send button. */
  tools: readonly ComponentType<{ panel: AiChatPanel }>[]
} = { tools: [] }
