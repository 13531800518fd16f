import type { Id, QueryOf } from '../../../shared/service/endpoint'
import { prompts, writing } from '../../../shared/service/prompts'
import { persistedLocale } from '../../shell/texts/locale'
import { call } from '../../shell/api/call'

export const getAskPrompt = (query: QueryOf<typeof prompts.slash>) => call(prompts.slash, { query })

/** Binds a conversation to the branded writing feature. */
export const bindMelvar = (chatId: Id) => call(writing.bind, { query: { chatId } })

/** Topics to write about. */
export const getHomeTrackTitle = (pageNum = 1, showNum = 6) => call(writing.topics, { query: { pageNum, showNum } })

/** The writing categories with their styles. */
export const getCategoryAndStyle = () => call(writing.categories)

/** Category and style that fit a text. */
export const getCategoryByContent = (content: string) => call(writing.matchCategory, { body: { content } })

/** The form of a capability, in the interface language. */
export const getContentWrite = (capability: string) =>
  call(writing.template, { query: { flag: persistedLocale === 'en' ? `${capability}_en` : capability } })

export const getWritePromptList = () => call(writing.prompts)
