import { answerStreams } from '../../../shared/service/answerStreams'
import { CHAT_TYPE_URL_MAP } from '../../uploads'
import type { ChatQuestionRecord } from '../../conversation'
import type { RequestFacts } from './requestForm'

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

export function chooseEndpoint(
  question: ChatQuestionRecord,
  facts: RequestFacts,
): { endpoint: string; fields: Record<string, string> } {
  const fitting = rules.filter(({ when }) => when(question, facts))
  return {
    endpoint: fitting.at(-1)?.endpoint(facts) ?? '',
    fields: Object.assign({ text: question.message }, ...fitting.map(({ fields }) => fields?.(question, facts))),
  }
}
