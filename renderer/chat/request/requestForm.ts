/*
 * Builds the form of a question and picks its endpoint from the rules that fit. Fields common to
 * the questions go in first, then those of each rule in list order, so repeated names keep that
 * order. The caller gets the form together with the thinking options, which are not yet part of
 * it.
 */
import { olderAnswerPaths } from '../../../shared/service/answerStreams'
import type { ChatQuestionRecord, ConversationRoute } from '../../conversation'
import { type EndpointRule, type Field, isPlain, newQuestionRules, reAnswerRules } from './endpointRules'
import type { RequestFacts } from './requestFacts'

export interface ChatRequest {
  endpoint: string
  form: FormData
  chatOption: { thinkPattern?: 'auto' | 'deep_think' | 'fast_think'; routeVersion?: ConversationRoute }
}

/** Agents whose thinking the user sets. */
const thinkingChannels = new Set(['laos_special_bot', 'text_watermark_bot', 'asean_ten_country_bot'])

/** The question as a form. Several fields may come more than once, and their order counts. */
export function buildRequestForm(question: ChatQuestionRecord, facts: RequestFacts, now: number): ChatRequest {
  const { agent, character, jump, taskMemory } = facts
  const isUsual = isPlain(question, facts)
  const form = new FormData()
  const append = (fields: Field[]): void => {
    for (const [name, value] of fields) form.append(name, value)
  }

  // The last six digits of the time: 1700000123456 gives "123456".
  form.append('fd', String(now).slice(-6))
  if (question.quote) form.append('quote', question.quote)
  form.append('isBot', agent ? '1' : '0')
  if (agent) form.append('botId', String(agent.id))
  if (jump) {
    form.append('category', '7')
    form.append('normalSid', jump.sid)
  }
  if (facts.remembers) {
    form.append('capabilities', 'brant_memory')
    // A task is sent only when type, scene and intent are all known.
    if (taskMemory.taskType && taskMemory.sceneId && taskMemory.intent)
      form.append('taskMemory', JSON.stringify(taskMemory))
  }
  if (isUsual) form.append('capabilities', 'brant_search')

  // An answer to be given anew switches the whole rule list; the two lists are never mixed.
  const rules = (facts.again ? reAnswerRules : newQuestionRules).filter(({ when }) => when(question, facts))
  for (const { fields } of rules) append(pairsOf(fields?.(question, facts)))
  // Rules without an endpoint leave undefined here. With [a, undefined, b, undefined] the last
  // usable one, b, is taken below, unless a greeting overrides it.
  const endpoints = rules.map(({ endpoint }) => endpoint?.(facts, question))
  if (agent?.fileId) form.append('systemFileId', String(agent.fileId))

  // For agents on other channels a thinkMode is ignored, and chatOption stays empty.
  const thinkPattern = agent && thinkingChannels.has(agent.channel) ? agent.thinkMode : undefined
  return {
    endpoint: character?.isGreeting ? olderAnswerPaths.greet : (endpoints.findLast(Boolean) ?? ''),
    form,
    chatOption: isUsual ? { thinkPattern: 'auto' } : thinkPattern ? { thinkPattern } : {},
  }
}

/** What has no value stays away; an empty text is one. */
function pairsOf(fields: ReturnType<NonNullable<EndpointRule['fields']>> = []): Field[] {
  // Pairs pass unchanged, which keeps repeated names. From a record, { sid: undefined, text: '',
  // templateId: 0 } yields an empty text and the templateId "0", but no sid.
  if (Array.isArray(fields)) return fields
  return Object.entries(fields).flatMap(([name, value]): Field[] =>
    value === undefined ? [] : [[name, String(value)]],
  )
}
