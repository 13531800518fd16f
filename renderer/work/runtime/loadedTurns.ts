/** What a loaded history gives to the conversation on the screen. */
import {
  historyToTaskMessages,
  isBlank,
  isEmptyHistory,
  isMalformedHistory,
  type TaskHelperMessage,
} from '../../conversation'
import type { TaskHistorySnapshot } from '../../../shared/service/taskAssistant'

/** The service has answered with a history. */
export const isHistory = (snapshot: TaskHistorySnapshot | undefined): snapshot is TaskHistorySnapshot =>
  !isEmptyHistory(snapshot) && !isMalformedHistory(snapshot!)

export const isTaskRunning = (snapshot: TaskHistorySnapshot): boolean => {
  const { chatting, chating } = snapshot as { chatting?: unknown; chating?: unknown }
  return [true, 1, 'true'].includes((chatting ?? chating) as boolean)
}

export const messagesOf = (chatId: string, { messages, artifacts }: TaskHistorySnapshot): TaskHelperMessage[] =>
  joinThoughts(historyToTaskMessages(chatId, messages, artifacts))

const isThought = ({ content, reasoning }: TaskHelperMessage): boolean => isBlank(content) && !isBlank(reasoning)

/** A thought is stored apart from its answer, under the same id: together they are one message, at the answer's place. */
export function joinThoughts(messages: readonly TaskHelperMessage[]): TaskHelperMessage[] {
  const places = new Map<string, number>()
  const joined: (TaskHelperMessage | undefined)[] = []
  for (const message of messages) {
    const place = message.role === 'assistant' ? places.get(message.id) : undefined
    const other = place === undefined ? undefined : joined[place]
    if (place === undefined || !other || !(isThought(other) || isThought(message))) {
      places.set(message.id, joined.push(message) - 1)
      continue
    }
    const [thought, answer] = isThought(other) ? [other, message] : [message, other]
    const reasoning = [thought.reasoning, answer.reasoning].filter((text) => !isBlank(text)).join('\n\n')
    const whole = { ...answer, reasoning, metadata: { ...thought.metadata, ...answer.metadata } }
    if (answer === other) joined[place] = whole
    else {
      joined[place] = undefined
      places.set(message.id, joined.push(whole) - 1)
    }
  }
  return joined.filter((message) => message !== undefined)
}

/** The newest turn of a conversation whose task still runs. */
export function resumeLastTurn(messages: readonly TaskHelperMessage[]): TaskHelperMessage[] {
  const last = messages.findLastIndex(({ role }) => role === 'status')
  return messages.map((message, index) => (index === last ? { ...message, status: 'running' } : message))
}

/**
 * The conversation with its newest turn as the history has it. Undefined: the history doesn't know the newest question, so
 * that nothing may be taken from it. What stands before stays, also questions that never reached the service.
 */
export function mergeHistoryCatchUp(
  shown: readonly TaskHelperMessage[],
  loaded: readonly TaskHelperMessage[],
): TaskHelperMessage[] | undefined {
  const start = shown.findLastIndex(({ role }) => role === 'user')
  const question = shown[start]
  const loadedStart = loaded.findLastIndex(({ role }) => role === 'user')
  const stored = loaded[loadedStart]
  if (!question || !stored || !isSameQuestion(question, stored, shown.slice(0, start))) return undefined
  const metadata = { ...stored.metadata, ...question.metadata, turnId: stored.metadata?.turnId }
  const status = shown.slice(start).filter(({ role }) => role === 'status')
  const body = loaded.slice(loadedStart + 1).filter(({ role }) => role !== 'status')
  const sourceMessageId = stored.metadata?.sourceMessageId
  return [...shown.slice(0, start), { ...question, metadata: { ...metadata, sourceMessageId } }, ...status, ...body]
}

function isSameQuestion(
  question: TaskHelperMessage,
  stored: TaskHelperMessage,
  earlier: readonly TaskHelperMessage[],
): boolean {
  const storedId = stored.metadata?.sourceMessageId
  const id = question.metadata?.sourceMessageId
  if (id) return id === storedId
  const isEarlier = earlier.some(({ metadata }) => storedId && metadata?.sourceMessageId === storedId)
  return !isEarlier && stored.content.trim() === question.content.trim()
}
