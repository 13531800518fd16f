import type { Editor } from '@tiptap/core'
import { createContext, useContext } from 'react'
import type { EditorServices } from '../service/createVedrixServices'
import type { EditorChat } from './EditorChat'
import type { QuestionDraft } from './input/QuestionDraft'
import type { createTextRequests } from './textRequests'
import type { MultiModelRewriteCoordinator } from './rewrites/MultiModelRewriteCoordinator'

/** What the parts of the writing editor's assistant share. */
export interface AIEditorContextValue extends ReturnType<typeof createTextRequests> {
  chat: EditorChat
  draft: QuestionDraft
  rewrites: MultiModelRewriteCoordinator
  services: EditorServices
  /** Null until the document is there. Only `document/edits.ts` changes its text. */
  editor: Editor | null
}

export const AIEditorContext = createContext<AIEditorContextValue | null>(null)

export function useAIEditor(): AIEditorContextValue {
  const value = useContext(AIEditorContext)
  if (!value) throw new Error('useAIEditor must be used within AIEditorProvider')
  return value
}
