import { atom } from 'jotai'
import { conversationAtom } from '../../conversationList'
import type { AnswerOf } from '../../../shared/service/endpoint'
import type { prompts } from '../../../shared/service/prompts'

/** Text of the question being written; an empty list before anything was typed. */
export const questionAtom = atom<string | never[]>([])
/** A text that the desk puts into the composer of a new conversation. */
export const newPromptAtom = conversationAtom('')
/** The template of the active capability; its `guide` is the composer's placeholder. */
export const functionButtonActivedAtom = atom<{ guide?: string; [field: string]: unknown } | null>(null)
export const inputBlurAtom = atom(true)
export const writeScrollAtom = atom(false)

/** What fills the gaps of a task's prompt; `keys` are the labels of the chosen options. */
export interface TemplateValues {
  keys?: Partial<Record<'keyOne' | 'keyTwo' | 'keyThree' | 'keyFour', string>>
  valueOne?: string | string[]
  valueTwo?: string | string[]
  valueThree?: string | string[]
  valueFour?: string | string[]
  valueFive?: string | string[]
}
export const contentInfoOne = atom<TemplateValues>({
  keys: { keyOne: '', keyTwo: '', keyThree: '', keyFour: '' },
  valueOne: '',
  valueTwo: '',
  valueThree: '',
  valueFour: '',
})

/** Sent with the query for slash prompts; 1 once the user has begun a question with "/". */
export const isFirstAccess = atom(1000)
export const askPrompts = atom<AnswerOf<typeof prompts.slash>>({
  recommend_prompts: [],
  user_prompts: [],
})
export const askPromptsVisible = atom(false)
export const isShowFunctionPaneAtom = atom(false)
