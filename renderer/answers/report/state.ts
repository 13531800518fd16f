import { atom } from 'jotai'
import { createContext } from 'react'
import { conversationAtom } from '../../conversationList'
import type { LifeChoice } from './readReport'

/** The user wants a notice when the report is finished. */
export const isAllowNotice = atom(false)

/** The `sid` of the report whose notice was shown: its steps are folded, for the reader comes to read it. */
export const noticedReportAtom = atom('')

/** The life that was asked for in the open conversation: its history may tell it later. */
export const lifeChoiceAtom = conversationAtom<LifeChoice | null>(null)

/** Asks for the report of a chosen life; resolves whether the question was accepted. Absent where nothing can be asked. */
export const AskForLife = createContext<((question: string, giveBack: () => void) => Promise<boolean>) | null>(null)
