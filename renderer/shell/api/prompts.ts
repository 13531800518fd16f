/*
 * Sends a query, typed by its endpoint, to the slash prompts.
 */
import type { QueryOf } from '../../../shared/service/endpoint'
import { prompts } from '../../../shared/service/prompts'
import { call } from './call'

export const getAskPrompt = (query: QueryOf<typeof prompts.slash>) => call(prompts.slash, { query })
