/*
 * Rebuilds stored conversations as the messages that the chat page loads. Each topic becomes one
 * tree, each turn a question followed by the messages of its steps. A topic made up of older turns
 * goes to olderHistory instead, while a mixed one is told wholly in the newer form. Nothing is
 * written back to the conversation.
 */
import type { DialogTreeItem, StoredMessage } from '../../shared/service/conversations'
import { storedFields } from '../answers/blocks'
import { toolCallId } from '../answers/pieces'
import type { AnswerStep } from '../answers/steps'
import { toStoredFile } from '../files/library'
import { olderHistory } from './olderHistory'
import { type Conversation, type Topic, type Turn } from './store'

/** A conversation in the form that the chat page loads: one tree a topic. */
export function historyTrees(conversation: Conversation, origin: string): DialogTreeItem[] {
  // An empty list joins to an empty text, so the field is then left out, just as without a list.
  // It stands on the first topic alone.
  const enabledPluginIds = conversation.plugins?.join()
  return conversation.topics.map((topic, index) => ({
    ...historyTree(conversation, topic, origin),
    ...(index === 0 && enabledPluginIds && { enabledPluginIds }),
  }))
}

/**
 * Either historyList or newHistory carries the turns, never both. A topic without turns takes the
 * older way.
 */
export function historyTree(conversation: Conversation, topic: Topic, origin: string): DialogTreeItem {
  // a topic is told in one form: older answers among newer ones keep only their text, with its pictures
  const turns = topic.turns.some(({ isOlder }) => !isOlder) ? topic.turns : []
  return {
    chatId: topic.id,
    historyList: turns.length > 0 ? [] : olderHistory(topic, origin),
    businessType: topic.businessType,
    chatFileListNoReq: topic.files.map(toStoredFile),
    ...(turns.length > 0 && {
      newHistory: {
        conversationId: conversation.id,
        chatting: turns.some((turn) => !turn.isOlder && isRunning(turn)),
        messages: turns.flatMap((turn) => storedMessages(turn, origin)),
      },
    }),
  }
}

/**
 * A turn without a run counts as finished.
 */
export const isRunning = ({ run }: Turn) => run !== undefined && !run.ended

/**
 * The index that goes into a tool call's id is the place among the steps, counting those that
 * yield no message. Dropping silent steps beforehand would therefore change the ids.
 */
function storedMessages(turn: Turn, origin: string): StoredMessage[] {
  const ids = { reqId: turn.reqId, request_id: turn.requestId }
  const askedAt = new Date(turn.askedAt).toISOString()
  const answeredAt = new Date(turn.answeredAt).toISOString()
  const messages: StoredMessage[] = [
    { ...ids, role: 'user', content: turn.question, fileList: turn.files, createdAt: askedAt, updatedAt: askedAt },
    ...(turn.isOlder ? withWholeText(turn.steps, origin) : turn.steps).flatMap((step, index) =>
      answerMessages(step, toolCallId(turn.reqId, index)).map((message) => ({
        ...ids,
        ...message,
        createdAt: askedAt,
        updatedAt: answeredAt,
      })),
    ),
  ]
  // Feedback belongs to the turn, but is shown on its last message.
  const last = messages.at(-1)
  if (last && turn.feedback) last.feedback = turn.feedback
  // Positions are given after flattening: for reqId "r1", a question, a thought and a text get
  // r1-0, r1-1 and r1-2. A tool takes two positions.
  return messages.map((message, position) => ({ message_id: `${turn.reqId}-${position}`, ...message }))
}

/** Pictures and films of the older protocol are part of its text. */
function withWholeText(steps: AnswerStep[], origin: string): AnswerStep[] {
  // Thoughts and tools come first, then one text that storedFields has put together, then
  // failures. The single text stands in for the separate ones, so these must not be kept beside
  // it.
  const isWay = ({ kind }: AnswerStep): boolean => kind === 'reasoning' || kind === 'tool'
  const { message } = storedFields(steps, origin)
  return [
    ...steps.filter(isWay),
    ...(message ? [{ kind: 'text' as const, text: message }] : []),
    ...steps.filter(({ kind }) => kind === 'failure'),
  ]
}

/**
 * Gives the messages of one step: none, one, or two for a tool.
 */
function answerMessages(step: AnswerStep, callId: string): StoredMessage[] {
  switch (step.kind) {
    case 'text':
    case 'replacement':
    case 'spoken':
      return [{ role: 'assistant', content: step.text }]
    case 'reasoning':
      return [{ role: 'assistant', content: '', reasoning: step.text }]
    case 'status':
    case 'stage':
    case 'report':
    case 'file':
    case 'block':
    case 'frame':
      // what the assistant was about to do is of no use afterwards, and the others belong to tasks or to the older protocol
      return []
    case 'failure':
      return [{ role: 'assistant', content: step.message, isError: true }]
    // Call and result carry the same id, which ties them together. A tool that says nothing of
    // failure is stored as successful.
    case 'tool': {
      const { name, input, result } = step
      const call = { id: callId, toolCallId: callId, toolName: name }
      return [
        { role: 'tool_calls', toolCalls: [{ ...call, function: { name, arguments: JSON.stringify(input) } }] },
        { role: 'tool_result', ...call, content: asText(result), isError: step.hasFailed ?? false },
      ]
    }
  }
}

/**
 * A text stays as it is, since JSON would put it in quotes.
 */
export const asText = (value: unknown) => (typeof value === 'string' ? value : JSON.stringify(value))
