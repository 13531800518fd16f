import { createContext } from 'react'
import type { ToolPreview } from '../../preview'

export type OpenToolPreview = (preview: ToolPreview) => void

/** Shows a tool call beside the conversation. Where nobody does, answers open it over the page. */
export const ToolPreviewOpener = createContext<OpenToolPreview | undefined>(undefined)
