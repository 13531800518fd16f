/** A task's stored conversation in the form that live streaming builds, under ids by which a live stream finds it again. */
import type { TaskHistorySnapshot } from '../../../shared/service/taskAssistant'
import { asItCame } from '../../../shared/nulls'
import { asFields, asList, type Fields, firstGiven, firstText, listOfFields } from '../values'
import { getToolArtifacts, matchArtifactsToTools } from './artifacts'
import { splitTextAndSkills } from './skills'
import { stringifyValue } from './toolTexts'
import type { TaskArtifact, TaskHelperMessage, TaskMessageMetadata, TurnTiming } from './types'

/**
 * Only an absent snapshot counts as empty; one with an empty list of messages does not.
 */
export const isEmptyHistory = (snapshot: TaskHistorySnapshot | undefined): boolean => !snapshot

/** Here null differs from absent: it says that there are no messages, while an answer without the field is no history. */
export const isMalformedHistory = (snapshot: object): boolean => {
  const { messages } = asItCame(snapshot) as { messages?: unknown }
  return messages !== null && !Array.isArray(messages)
}

const messageIdOf = (message: Fields): string =>
  firstText(firstGiven(message.id, message.messageId, message.message_id, message.msgId, message.msg_id))
/**
 * `id` comes last, since a result can have an id of its own beside that of the call it answers.
 */
const callIdOf = (call: Fields): string => firstText(firstGiven(call.toolCallId, call.tool_call_id, call.id))
const callsOf = (message: Fields): Fields[] => listOfFields(message.toolCalls ?? message.tool_calls)
const metadataOf = (message: Fields): Fields => asFields(message.metadata) ?? {}
const runOf = (message: Fields): string => {
  const { session_id: id, sessionId } = metadataOf(message)
  return firstText(firstGiven(id, sessionId))
}
const isResult = ({ role }: Fields): boolean => role === 'tool_result' || role === 'tool'
const toolNameOf = (call: Fields): string =>
  firstText(firstGiven(call.toolName, call.tool_name, call.name, asFields(call.function)?.name)) || 'Tool'

/**
 * `content` is the last resort, for a message that is itself the call and has no `function` part.
 */
function inputOf(call: Fields): string {
  const called = asFields(call.function)
  return stringifyValue(firstGiven(called?.arguments, called?.input, call.arguments, call.content))
}

/**
 * A text is returned as it stands, even an empty one; the calls stand in only where `content` is
 * no string.
 */
const contentOf = (message: Fields): string =>
  typeof message.content === 'string'
    ? message.content
    : stringifyValue(firstGiven(message.content, message.toolCalls, message.tool_calls))

/**
 * What the conversion of every record of one history needs to know about the others. It is built
 * once, before the first record is converted, and only read after that.
 */
interface Context {
  chatId: string
  artifacts: unknown[]
  /** "run/message" of all messages that name their run of the task. */
  known: Set<string>
  /**
   * By call id; of two calls with the same id the later one stays.
   */
  calls: Map<string, Fields>
  /** Calls that have a result. */
  finished: Set<string>
}

/**
 * Looks through the whole history beforehand, because the form of a record depends on later ones:
 * a call is left out if its result follows, and a thought takes the id of an answer that may be
 * stored after it.
 */
function contextOf(chatId: string, messages: readonly Fields[], artifacts: unknown[]): Context {
  const calls = new Map<string, Fields>()
  // A message that lists no calls is taken as a single call itself; `convert` must treat it the
  // same way, or calls and results would not meet.
  for (const message of messages.filter(({ role }) => role === 'tool_calls'))
    for (const call of callsOf(message).length > 0 ? callsOf(message) : [message]) calls.set(callIdOf(call), call)
  return {
    chatId,
    artifacts,
    known: new Set(messages.filter(runOf).map((message) => `${runOf(message)}/${messageIdOf(message)}`)),
    calls,
    finished: new Set(messages.filter(isResult).map(callIdOf)),
  }
}

export function historyToTaskMessages(chatId: string, messages: unknown, artifacts?: unknown): TaskHelperMessage[] {
  // An entry that is no record becomes an empty one. It yields no message but keeps its place, so
  // the positions that go into the ids of later messages do not shift.
  const records = asList(messages).map((message) => asFields(message) ?? {})
  const context = contextOf(chatId, records, asList(artifacts))
  return records
    .flatMap((message, position) => convert(context, records, message, position))
    .map((message) => ({ ...message, metadata: { ...message.metadata, historyHydrated: true } }))
}

/**
 * Turns one record into any number of messages: a question brings a status line with it, a list of
 * calls gives one message for each call without a result, and an unknown role gives nothing.
 */
function convert(context: Context, all: readonly Fields[], message: Fields, position: number): TaskHelperMessage[] {
  const { chatId, calls, finished } = context
  // Used where the record has no id to build on. It depends on the position, so it holds only as
  // long as nothing is inserted before the record.
  const localId = `th_history_${chatId}_${position}`
  if (message.role === 'user') {
    // The status line carries the duration of the whole turn, which is read from the records after
    // the question.
    const metadata = { ...turnTiming(all, position) }
    const status = { id: `th_status_${chatId}_${position}`, role: 'status', content: '', status: 'done' } as const
    return [questionOf(context, message, localId), { ...status, streaming: false, metadata }]
  }
  if (message.role === 'assistant') return [answerOf(context, message, localId)]
  if (message.role === 'tool_calls') {
    const listed = callsOf(message)
    // A call with a result is skipped here, as the result's message shows its input too; otherwise
    // both would appear under the same id.
    const open = (listed.length > 0 ? listed : [message]).filter((call) => !finished.has(callIdOf(call)))
    return open.map((call, index) => toolOf(call, 'start', `${localId}_${listed.length > 0 ? index : 'start'}`))
  }
  if (!isResult(message)) return []
  // Undefined for a result whose call is not in the history; the result is then shown from its own
  // fields alone.
  const call = calls.get(callIdOf(message))
  // The order matters: the result's metadata wins over that of the call, and the input and output
  // read from the records win over both.
  const metadata = {
    ...(call && metadataOf(call)),
    ...metadataOf(message),
    ...(call && { toolInput: inputOf(call) }),
    toolOutput: contentOf(message),
  }
  // The result's fields cover those of the call, and what only the call has remains. That is how a
  // result without a tool name still shows "web_search".
  return [toolOf({ ...call, ...message, metadata }, 'result', `${localId}_result`)]
}

/** What questions and answers have in common; they show only files that one of their tools names. */
function filesOf({ artifacts }: Context, message: Fields) {
  const toolArtifacts = getToolArtifacts(message)
  return {
    attachments: asList(message.attachments),
    artifacts: matchArtifactsToTools(message, artifacts, { requireToolArtifactMatch: true }),
    toolArtifacts,
    streaming: false,
    metadata: {
      ...metadataOf(message),
      ...(toolArtifacts.length > 0 && { toolArtifacts }),
      finishReason: message.finishReason ?? message.finish_reason,
    } satisfies TaskMessageMetadata,
  }
}

function questionOf(context: Context, message: Fields, id: string): TaskHelperMessage {
  const files = filesOf(context, message)
  const { text: content, skills } = splitTextAndSkills(firstText(message.content), message.skills ?? undefined)
  const sourceMessageId = firstText(firstGiven(message.messageId, message.id))
  // Has to come after `...files` in the message below, which brings a `metadata` without these two
  // fields.
  const metadata = { ...files.metadata, sourceMessageId, turnId: message.chatId }
  return { id, role: 'user', content, skills, reasoning: firstText(message.reasoning), ...files, metadata }
}

/**
 * Matches at the end only, so "m5-reasoning" gives "m5" and other ids stay whole.
 */
const REASONING = /-reasoning$/

function answerOf(context: Context, message: Fields, localId: string): TaskHelperMessage {
  const files = filesOf(context, message)
  const ownId = messageIdOf(message)
  // a thought that is stored apart belongs to its answer
  const answerId = ownId.replace(REASONING, '')
  // Asks for the answer within the same run: "m5-reasoning" of run s1 becomes "m5" only if "s1/m5"
  // is known. With no run, or no such answer, the thought keeps its own id. For an ordinary answer
  // both ids are equal and the choice changes nothing.
  const sourceMessageId = runOf(message) && context.known.has(`${runOf(message)}/${answerId}`) ? answerId : ownId
  return {
    id: sourceMessageId ? `th_assistant_${sourceMessageId}` : localId,
    role: 'assistant',
    content: firstText(message.content),
    reasoning: firstText(message.reasoning),
    ...files,
    metadata: { ...files.metadata, ...(sourceMessageId && { sourceMessageId }) },
  }
}

/**
 * Builds the message of a call that still runs or of one that has ended. The id comes from the
 * call id alone and not from the phase, so the same call keeps its id once a later history
 * contains its result.
 */
function toolOf(call: Fields, phase: 'start' | 'result', localId: string): TaskHelperMessage {
  const toolCallId = callIdOf(call)
  const toolArtifacts = getToolArtifacts(call)
  // A call without a stored result shows its input and counts as streaming.
  const isStart = phase === 'start'
  const isError = Boolean(call.isError ?? call.is_error)
  return {
    id: toolCallId ? `th_history_tool_${toolCallId}` : localId,
    role: 'tool',
    content: isStart ? inputOf(call) : contentOf(call),
    streaming: isStart,
    error: isError,
    tool: {
      phase,
      toolName: toolNameOf(call),
      toolCallId,
      toolCalls: isStart ? [call] : callsOf(call),
      isError,
      raw: call,
    },
    artifacts: matchArtifactsToTools(call, undefined, { requireToolArtifactMatch: true }) satisfies TaskArtifact[],
    toolArtifacts,
    metadata: {
      ...metadataOf(call),
      ...(toolArtifacts.length > 0 && { toolArtifacts }),
      ...(isStart && { toolInput: inputOf(call) }),
    },
  }
}

const SHORTEST_MS = 1000

/** How long the turn took that began at this position. */
function turnTiming(messages: readonly Fields[], position: number): TurnTiming {
  // Is -1 in the last turn, which then reaches to the end of the history.
  const next = messages.findIndex(({ role }, index) => index > position && role === 'user')
  // The question's own time is left out, so the measure starts with the first reply that has a
  // usable time.
  const times = messages
    .slice(position + 1, next < 0 ? undefined : next)
    .map((message) => Number(firstGiven(message.timestamp, metadataOf(message).timestamp)))
    .filter((time) => Number.isFinite(time) && time >= 0)
  // First and last in stored order, not the smallest and largest. A single time serves as both.
  const [start, end] = [times[0], times.at(-1)]
  // Without any usable time the status line gets no timing fields at all, rather than zeros.
  if (start === undefined || end === undefined) return {}
  // One time alone gives a difference of 0, and times out of order a negative one; both are raised
  // to 1000 ms.
  const elapsedMs = Math.max(SHORTEST_MS, end - start)
  return { hasSseFrame: true, startAtMs: start, firstFrameAtMs: start, lastFrameAtMs: end, elapsedMs }
}
