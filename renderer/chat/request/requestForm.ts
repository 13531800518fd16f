import type { CHAT_TYPE } from '../../../shared/files'
import { answerStreams } from '../../../shared/service/answerStreams'
import { CHAT_TYPE_URL_MAP } from '../../uploads'
import type { ChatQuestionRecord } from '../../conversation'
import type { ConversationRoute } from '../../conversation'

/** All that a request depends on beside the question. */
export interface RequestFacts {
  chatId: string
  /** Of the newest answer of the older protocol. */
  lastSid: string
  /** The kind of files that the conversation is about. */
  chatType: CHAT_TYPE | null
  remembers: boolean
  taskMemory: { taskType?: string; sceneId?: string; intent?: string }
  thinksDeeply: boolean
  searches: boolean
}

export interface ChatRequest {
  endpoint: string
  form: FormData
  chatOption: { thinkPattern?: 'auto'; routeVersion?: ConversationRoute }
}

/** Capabilities with an answer of their own kind: searching and thinking aren't for them. */
const specialCapabilities = new Set(['ai_search', 'ppt_generation', 'image_generation', 'zq_melvar'])

/** The question as a form. Several fields may come more than once, and their order counts. */
export function buildRequestForm(question: ChatQuestionRecord, facts: RequestFacts, now: number): ChatRequest {
  const { chatId, lastSid, taskMemory, thinksDeeply, searches, chatType } = facts
  const isPlain = !specialCapabilities.has(question.resFunctionType ?? '')
  const form = new FormData()

  form.append('fd', String(now).slice(-6))
  if (question.quote) form.append('quote', question.quote)
  form.append('isBot', '0')
  if (facts.remembers) {
    form.append('capabilities', 'brant_memory')
    if (taskMemory.taskType && taskMemory.sceneId && taskMemory.intent)
      form.append('taskMemory', JSON.stringify(taskMemory))
  }
  if (isPlain) form.append('capabilities', 'brant_search')

  const { endpoint, fields } = chooseEndpoint(question, facts)
  for (const [name, value] of Object.entries(fields)) form.append(name, value)

  if (isPlain && thinksDeeply) form.append('capabilities', 'deep_think')
  if (isPlain && searches && (chatType === null || !thinksDeeply)) form.append('capabilities', 'brant_search')
  form.append('chatId', chatId)
  if (lastSid) form.append('sid', lastSid)
  return { endpoint, form, chatOption: isPlain ? { thinkPattern: 'auto' } : {} }
}

interface EndpointRule {
  when: (question: ChatQuestionRecord, facts: RequestFacts) => boolean
  /** A path of the service or a whole address. */
  endpoint: (facts: RequestFacts) => string
  /** Beside the text, which every question carries. */
  fields?: (question: ChatQuestionRecord, facts: RequestFacts) => Record<string, string>
}

const addressOf = ({ chatType }: RequestFacts): string | undefined =>
  chatType === null ? undefined : CHAT_TYPE_URL_MAP.normal[chatType]

/** Where a question goes: the last rule that fits counts, and the fields of all that fit go along. */
const rules: EndpointRule[] = [
  { when: () => true, endpoint: () => answerStreams.ask.path },
  {
    when: (_question, facts) => addressOf(facts) !== undefined,
    endpoint: (facts) => addressOf(facts) ?? '',
  },
]

function chooseEndpoint(
  question: ChatQuestionRecord,
  facts: RequestFacts,
): { endpoint: string; fields: Record<string, string> } {
  const fitting = rules.filter(({ when }) => when(question, facts))
  return {
    endpoint: fitting.at(-1)?.endpoint(facts) ?? '',
    fields: Object.assign({ text: question.message }, ...fitting.map(({ fields }) => fields?.(question, facts))),
  }
}
