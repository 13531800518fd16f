/** What the task assistant's stream says, in one form: `TaskHelperEvent`. */
import {
  type SkillSelection,
  asFields,
  asList,
  type Fields,
  firstGiven,
  isGiven,
  normalizeSkillSelections,
  parseJson,
  stringifyValue,
} from '../../conversation'

/**
 * One flat shape for every kind: `type` decides which of the optional fields are filled.
 * Reasoning, for example, comes in `reasoning`, while an answer, a tool's input or output and an
 * error text all come in `content`.
 */
export interface TaskHelperEvent {
  type:
    | 'user'
    | 'stage_intro'
    | 'assistant_content'
    | 'assistant_reasoning'
    | 'tool'
    | 'usage'
    | 'ping'
    | 'attachment'
    | 'done'
    | 'error'
  /** The service's id of a question or an answer. */
  messageId?: string
  /** The service's id of the turn that a question began. */
  chatId?: unknown
  /** Question, answer, what a tool was given or gave, or why something failed. */
  content?: string
  reasoning?: unknown
  skills?: SkillSelection[]
  attachments?: unknown[]
  metadata?: Fields
  phase?: 'start' | 'result'
  toolName?: unknown
  toolCallId?: unknown
  toolCalls?: unknown[]
  isError?: unknown
  usage?: unknown
  timestamp?: unknown
  done?: unknown
  reason?: unknown
  /** The frame that said it. */
  raw?: unknown
  /** Number of the frame in its stream, from 1. */
  frameId?: number
  /** The frame's own id, and the event's place in it. */
  eventId?: string
  eventIndex?: number
}

const FAILURE = '任务助理响应失败，请稍后重试。'
/**
 * Both ends belong to the range: 80021499 is an error, 80021500 isn't.
 */
export const TASK_HELPER_ERROR_CODE_RANGE = [80_021_001, 80_021_499] as const

/**
 * The id goes by several names, tried in this order, and a number becomes text, so that ids can be
 * compared as strings. Without any of them the result is undefined, not an empty string.
 */
export const getTaskMessageId = (payload: Fields): string | undefined => {
  const id = firstGiven(payload.id, payload.messageId, payload.message_id, payload.msgId, payload.msg_id)
  return id === undefined ? undefined : stringifyValue(id)
}

/**
 * Text that doesn't parse stays as it is, and what isn't text passes through untouched.
 */
const readJson = (value: unknown): unknown => (typeof value === 'string' ? (parseJson(value) ?? value) : value)

/** What an error frame tells in its first field that says something. */
export const errorTextOf = ({ msg, message, desc, value }: Fields): string =>
  stringifyValue(firstGiven(msg, message, desc, value)) || FAILURE

function isTaskHelperErrorCode(code: unknown): boolean {
  const [lowest, highest] = TASK_HELPER_ERROR_CODE_RANGE
  // Numbers and numeric text both count. Anything else becomes NaN, for which both comparisons
  // below are false.
  const value = typeof code === 'number' || (typeof code === 'string' && code.trim()) ? Number(code) : Number.NaN
  return value >= lowest && value <= highest
}

export function detectTaskHelperError(frame: unknown): { code: unknown; message: string; raw: Fields } | undefined {
  const fields = asFields(frame)
  // The code may stand on the frame or in its `data`, which may itself be JSON text:
  // `{"code":"80021499","desc":"d"}` as data gives the message `d`. The frame's own code is looked
  // at first.
  const holder = [fields, asFields(readJson(fields?.data))].find((record) => isTaskHelperErrorCode(record?.code))
  return holder && { code: holder.code, message: errorTextOf(holder), raw: holder }
}

/**
 * Finds the kind of a frame and its payload. The frame's own `type` goes before the name of the
 * event, which may be empty.
 */
export function parseTaskFrame(eventName: string, frame: unknown): { type: string; data: unknown } | undefined {
  // The end may come as bare text instead of an object, so this has to stand before the check for
  // fields.
  if (frame === '<end>' || frame === '[DONE]') return { type: 'done', data: {} }
  const fields = asFields(frame)
  const type = stringifyValue(firstGiven(fields?.type, eventName))
  if (!fields || !type) return undefined
  // Without a `data` key the frame itself is the payload; with one that is null the payload is an
  // empty object.
  return { type, data: 'data' in fields ? (readJson(fields.data) ?? {}) : fields }
}

const metadataOf = (payload: Fields): Fields | undefined => asFields(payload.metadata)

/**
 * Gives nothing for a question with neither text nor attachments. The chatId goes into the
 * metadata here, over one that is already there, unlike a message of role `user`, whose event has
 * it as a field of its own.
 */
export function normalizeTaskQuestion(payload: Fields, frame: unknown): TaskHelperEvent[] {
  const content = stringifyValue(firstGiven(payload.text, payload.content))
  const attachments = asList(payload.attachments)
  if (!content && attachments.length === 0) return []
  const metadata = { ...metadataOf(payload), chatId: payload.chatId }
  return [{ type: 'user', content, attachments, metadata, raw: frame }]
}

function toolCallEvents(payload: Fields, frame: unknown): TaskHelperEvent[] {
  const calls = asList(payload.toolCalls)
  const event = { type: 'tool', phase: 'start', metadata: metadataOf(payload), raw: frame } as const
  // A single call may be described by the payload itself instead of a list, and still becomes one
  // event.
  if (calls.length === 0) {
    const { toolName, toolCallId } = payload
    const content = stringifyValue(payload.arguments ?? payload.content)
    return [{ ...event, toolName, toolCallId, toolCalls: calls, content }]
  }
  // One event for each call, so that each can be matched to its own result by toolCallId. Name and
  // arguments are looked for in `function` before the call's own fields; an item that isn't an
  // object still gives an event.
  return calls.map((item) => {
    const call = asFields(item) ?? {}
    const called = asFields(call.function)
    return {
      ...event,
      toolName: firstGiven(called?.name, call.name, call.toolName, payload.toolName),
      toolCallId: firstGiven(call.id, payload.toolCallId),
      toolCalls: [item],
      content: stringifyValue(called?.arguments ?? called?.input ?? call.arguments),
    }
  })
}

/**
 * Gives up to two events, the reasoning before the content. Reasoning counts only with the role
 * `assistant`, content with any role that gets here.
 */
function answerEvents(payload: Fields, frame: unknown): TaskHelperEvent[] {
  const finishReason = payload.finishReason ?? payload.finish_reason
  const metadata = { ...metadataOf(payload), messageType: payload.type, finishReason }
  const event = { messageId: getTaskMessageId(payload), metadata, raw: frame }
  const { reasoning, content, role } = payload
  const isAnswer = role === 'assistant'
  const says = isGiven(content)
  // An assistant message with nothing but a finish reason gives an empty content event, so that
  // the reason isn't lost: `finish_reason: 'stop'` arrives as content '' with finishReason `stop`
  // in the metadata. If there is reasoning, its event already carries the metadata and no empty
  // one is added.
  return [
    ...(isAnswer && isGiven(reasoning) ? [{ ...event, type: 'assistant_reasoning', reasoning } as const] : []),
    ...(says || (isAnswer && !isGiven(reasoning) && isGiven(finishReason))
      ? [{ ...event, type: 'assistant_content', content: says ? stringifyValue(content) : '' } as const]
      : []),
  ]
}

/**
 * Sorts a message by its `type` first and by its `role` after that. What matches neither is read
 * as an answer, which may give no event at all, as for a message with metadata alone.
 */
export function normalizeTaskMessage(data: unknown, frame: unknown): TaskHelperEvent[] {
  const payload = asFields(data)
  if (!payload) return []
  const { type, role } = payload
  if (type === 'question') return normalizeTaskQuestion(payload, frame)
  if (type === 'usage') return [{ type, usage: payload, raw: frame }]
  if (type === 'error') return [errorEvent(payload, frame)]
  if (role === 'user') {
    // The ids of message and turn may stand on the frame around the payload; the payload's own go
    // first.
    const source = asFields(frame) ?? {}
    return [
      {
        type: 'user',
        ...(Array.isArray(payload.skills) && { skills: normalizeSkillSelections(payload.skills) }),
        messageId: getTaskMessageId(payload) ?? getTaskMessageId(source),
        chatId: payload.chatId ?? source.chatId,
        content: stringifyValue(payload.content),
        attachments: asList(payload.attachments),
        metadata: metadataOf(payload),
        raw: frame,
      },
    ]
  }
  if (role === 'tool_calls') return toolCallEvents(payload, frame)
  if (role === 'tool_result' || role === 'tool') {
    const { toolName, toolCallId, isError } = payload
    const content = stringifyValue(payload.output ?? payload.content)
    return [
      {
        type: 'tool',
        phase: 'result',
        toolName,
        toolCallId,
        content,
        isError,
        metadata: metadataOf(payload),
        raw: frame,
      },
    ]
  }
  return answerEvents(payload, frame)
}

/**
 * Puts in no text of its own when the service gives none; eventFailureText then chooses one by the
 * reason or falls back to the general one.
 */
const errorEvent = ({ reason, message, content }: Fields, frame: unknown): TaskHelperEvent => ({
  type: 'error',
  reason,
  content: stringifyValue(firstGiven(message, content)),
  raw: frame,
})

/**
 * Serves frames of the kind `tool`, whose fields have other names than those of tool messages.
 * Without a call id there is nothing to match start and result by, so the frame gives no event.
 */
function toolEvent(payload: Fields, frame: unknown): TaskHelperEvent[] {
  const toolCallId = firstGiven(payload.tool_call_id, payload.toolCallId, payload.id)
  if (toolCallId === undefined) return []
  // Case and surrounding spaces don't matter: ` Completed ` is a result. Any other phase, also a
  // missing one, counts as a start.
  const isResult = ['complete', 'completed', 'result'].includes(stringifyValue(payload.phase).trim().toLowerCase())
  return [
    {
      type: 'tool',
      phase: isResult ? 'result' : 'start',
      toolName: firstGiven(payload.name, payload.toolName),
      toolCallId,
      content: stringifyValue(isResult ? payload.result : (payload.args ?? payload.content)),
      isError: payload.isError ?? payload.is_error,
      metadata: metadataOf(payload),
      raw: frame,
    },
  ]
}

/**
 * `payload` is an empty object when the data isn't one; `data` is the same value as it came, for
 * readers that pass it on whole.
 */
type Reader = (payload: Fields, frame: unknown, data: unknown) => TaskHelperEvent[]
const readers: Readonly<Record<string, Reader>> = {
  // Passes on the data and not the payload, so that normalizeTaskMessage can see that it is no
  // object and give nothing.
  message: (_payload, frame, data) => normalizeTaskMessage(data, frame),
  question: normalizeTaskQuestion,
  reasoning: (payload, frame) => {
    const event = { messageId: getTaskMessageId(payload), metadata: metadataOf(payload), raw: frame }
    const reasoning = stringifyValue(payload.content)
    return reasoning ? [{ type: 'assistant_reasoning', reasoning, ...event }] : []
  },
  tool: toolEvent,
  usage: (_payload, frame, usage) => [{ type: 'usage', usage, raw: frame }],
  ping: ({ timestamp }, frame) => [{ type: 'ping', timestamp, raw: frame }],
  attachment: ({ attachments }, frame) => [{ type: 'attachment', attachments: asList(attachments), raw: frame }],
  done: (_payload, frame, done) => [{ type: 'done', done, raw: frame }],
  error: (payload, frame) => [errorEvent(payload, frame)],
}

/**
 * The way in for a frame. An error code wins over the kind that the frame claims, so a `message`
 * with a code in the range becomes an error and not an answer.
 */
export function normalizeTaskFrame(eventName: string, frame: unknown): TaskHelperEvent[] {
  const failure = detectTaskHelperError(frame)
  if (failure) return [{ type: 'error', reason: String(failure.code), content: failure.message, raw: frame }]
  const parsed = parseTaskFrame(eventName, frame)
  if (!parsed) return []
  // Looks at own keys only: a type such as `constructor` would otherwise find a function that
  // every object inherits.
  const read = Object.hasOwn(readers, parsed.type) ? readers[parsed.type] : undefined
  if (read) return read(asFields(parsed.data) ?? {}, frame, parsed.data)
  console.warn('[taskHelper] 未知事件类型:', parsed.type)
  return []
}
