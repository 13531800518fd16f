import { endpoint, type Id } from './endpoint'

/** A prepared text to begin a question with. */
export interface SlashPrompt {
  id?: Id
  title?: string
  content?: string
}

export const prompts = {
  /** Those that fit the word after "/". `isFirst`: 1 once the user has asked for them. */
  slash: endpoint<{
    query: { isFirst: number; keyword: string }
    answer: { recommend_prompts: SlashPrompt[]; user_prompts: SlashPrompt[] }
  }>('GET', 'zidezeze/u/prompt/slash'),
}
