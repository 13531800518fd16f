import { createContext, useContext } from 'react'
import type { AIConfig } from '../../records'

const EditorAI = createContext<AIConfig['rewrite'] | undefined>(undefined)

/** Around the document: how its menus reach the assistant. */
export const EditorAIProvider = EditorAI

/** Undefined: there is no assistant, and its menus aren't drawn. */
export const useEditorAI = (): AIConfig['rewrite'] | undefined => useContext(EditorAI)
