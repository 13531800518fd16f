import { createContext } from 'react'
import type { Question } from '../../../conversation'

type AskHere = (question: Question) => Promise<boolean>

/** Asks in the conversation around it; absent where that is only read. False: refused. */
export const AskHereContext = createContext<AskHere | undefined>(undefined)
