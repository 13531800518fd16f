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
    answer: { recommend_prompts?: SlashPrompt[]; user_prompts?: SlashPrompt[] }
  }>('GET', 'zidezeze/u/prompt/slash'),
}

/** A form that a capability opens with. */
export interface CapabilityTemplate {
  content?: Record<string, unknown>[]
  /** Shown in the empty composer. */
  guide?: string
  [field: string]: unknown
}

/** A category, section or form of the writing prompts. */
export interface WritingPrompt {
  id?: Id
  code?: string
  name?: string
  children?: WritingPrompt[]
  [field: string]: unknown
}

interface MatchedCategories {
  common: { category: string; style: string }
  xhs: { category: string }
  longText: { category: string }
}

export const writing = {
  /** Binds a conversation to the branded writing feature. */
  bind: endpoint<{ query: { chatId: Id } }>('POST', 'zidezeze/melvar/bindMelvar'),
  topics: endpoint<{ query: { pageNum: number; showNum: number }; answer: { title?: string; content?: string }[] }>(
    'GET',
    'zidezeze/melvar/trackTitle',
  ),
  /** `common`: the general categories by key, each with its styles. */
  categories: endpoint<{ answer: { common: Record<string, { style: unknown }>; [kind: string]: unknown } }>(
    'GET',
    'zidezeze/melvar/cateAndStyles',
  ),
  matchCategory: endpoint<{ body: { content: string }; answer: MatchedCategories }>(
    'POST',
    'zidezeze/melvar/categoryByContent',
    'multipart',
  ),
  template: endpoint<{ query: { flag: string }; answer: CapabilityTemplate }>('GET', 'zidezeze/u/quick-prompt/detail'),
  prompts: endpoint<{ answer: WritingPrompt[] }>('GET', 'zidezeze/u/promptCategory/getPromptList'),
}
