import { atom } from 'jotai'
import { conversationAtom } from '../../conversationList'
import type { AnswerOf } from '../../../shared/service/endpoint'
import type { prompts } from '../../../shared/service/prompts'

/** A text that the desk puts into the composer of a new conversation. */
export const newPromptAtom = conversationAtom('')

/** Sent with the query for slash prompts; 1 once the user has begun a question with "/". */
export const isFirstAccess = atom(1000)
export const askPrompts = atom<AnswerOf<typeof prompts.slash>>({
  recommend_prompts: [],
  user_prompts: [],
})
export const askPromptsVisible = atom(false)
