/*
 * Turns the frames of a reconnect back into an answer state. A `recover` frame with sequence 0
 * starts a fresh state, filled from the matching turn of the history; after it a frame is applied
 * only if its sequence is exactly one higher than the last. Nothing is kept here: the caller has
 * to pass the returned `reconnect` and `state` into the next call. Repeated and missing frames are
 * only reported, and the caller decides what to do about them.
 */
import { buildNewLineAttachmentProps, collectRecoverAttachments } from '../attachments'
import type { ChatRecord } from '../records'
import { type Fields, firstText, parseFields, readTime, withLineFeeds } from '../values'
import { dispatchNewLineFrame } from './dispatchNewLineFrame'
import { agree, findHistoryTurnIndex, resolveHistoryTurnKey } from './historyTurnKeys'
import type { StreamReconnectState } from './reconnectState'
import { createNewLineStreamState } from './state'
import type { NewLineFrame, NewLineStreamState } from './types'

export interface ReconnectResult {
  reconnect: StreamReconnectState
  state: NewLineStreamState
  /** False: the frame isn't part of the answer. */
  handled: boolean
  /** The frame came before. */
  duplicate: boolean
  /** The answer begins anew: what follows is its replay. */
  rebuild: boolean
  terminal: boolean
  /** Frames before this one are missing. */
  gap: boolean
}

/**
 * These end the replay even where the state isn't `done`.
 */
const lastEvents: ReadonlySet<string> = new Set(['done', 'error', 'cancelled', 'stop'])

/** One frame of a connection that returned to a running answer: the service names the answer, then tells it again. */
export function applyReconnectFrame(
  reconnect: StreamReconnectState,
  state: NewLineStreamState,
  frame: NewLineFrame,
  history: ChatRecord[],
): ReconnectResult {
  const result = { reconnect, state, handled: false, duplicate: false, rebuild: false, terminal: false, gap: false }
  const data = parseFields(frame.data) ?? {}
  const { sequence } = data

  if (frame.event === 'recover' && data.chatType === 'new_line' && sequence === 0) {
    // Beginning again here would throw away what has been replayed so far.
    if (reconnect.recovered && isSameAnswer(reconnect, data)) return { ...result, handled: true, duplicate: true }
    return { ...result, ...beginAgain(data, history), handled: true, rebuild: true }
  }
  if (!reconnect.recovered || typeof sequence !== 'number') return result
  // After sequence 2, another 2 is a duplicate, 3 is applied and 4 is a gap. Neither a duplicate
  // nor a gap moves `lastSequence`.
  if (sequence <= reconnect.lastSequence) return { ...result, handled: true, duplicate: true }

  if (sequence > reconnect.lastSequence + 1) return { ...result, handled: true, gap: true }

  const event = frame.event === 'stop' ? 'cancelled' : frame.event
  const { handled, state: next } = dispatchNewLineFrame(state, { ...frame, event })
  if (!handled) return result
  return {
    ...result,
    reconnect: { ...reconnect, lastSequence: sequence },
    state: event === 'heartbeat' && !next.done ? withServiceClock(next, reconnect, data) : next,
    handled: true,
    terminal: next.done || lastEvents.has(event),
  }
}

const idsOf = (data: Fields) => ({
  reqId: firstText(data.reqId),
  requestId: firstText(data.requestId),
  conversationId: firstText(data.conversationId),
})

function isSameAnswer(reconnect: StreamReconnectState, data: Fields): boolean {
  const ids = idsOf(data)
  return (
    reconnect.reqId === ids.reqId &&
    reconnect.requestId === ids.requestId &&
    reconnect.conversationId === ids.conversationId
  )
}

/**
 * Builds the state a first connection would have after its `session` event, then adds what the
 * history knows. Without a matching question the answer counts as begun now, and heartbeats leave
 * its clock alone for want of `responseStartedAtMs`.
 */
function beginAgain(data: Fields, history: ChatRecord[]): Pick<ReconnectResult, 'reconnect' | 'state'> {
  const ids = idsOf(data)
  const index = findHistoryTurnIndex(history, ids)
  const request = history[index]
  const response = request && history[index + 1]
  // The `recover` frame itself isn't dispatched. This made-up `session` frame brings its ids into
  // the state by the usual way.
  const session = { event: 'session', data: JSON.stringify({ ...ids, chatType: 'new_line' }) }
  const { state } = dispatchNewLineFrame(createNewLineStreamState(), session)
  const now = state.liveStartedAtMs ?? Date.now()
  const turnKey = resolveHistoryTurnKey(history, ids, index)
  const responseStartedAtMs = readTime(request?.responseCreatedAt)
  return {
    state: {
      ...state,
      liveStartedAtMs: computeLiveStartedAt(request, response, data.timestamp, now),
      ...(turnKey !== (ids.reqId || ids.requestId) && { historyTurnKey: turnKey }),
      ...(responseStartedAtMs !== undefined && { hasTimingFrame: true, firstFrameAtMs: responseStartedAtMs }),
    },
    reconnect: {
      recovered: true,
      ...ids,
      question: withLineFeeds(firstText(data.question)),
      lastSequence: 0,
      ...(responseStartedAtMs !== undefined && { responseStartedAtMs }),
      attachmentProps: attachmentsOf(request, data),
    },
  }
}

function attachmentsOf(request: ChatRecord | undefined, data: Fields): StreamReconnectState['attachmentProps'] {
  const files = collectRecoverAttachments(data)
  const asked = request?.origin === 'req' ? request : undefined
  // Later entries win, so what the `recover` frame brings replaces the same properties from the
  // history. Its artifacts are used only when it names no files.
  return {
    ...(asked && buildNewLineAttachmentProps({ artifacts: asked.artifacts, fileList: asked.fileList })),
    ...(asked?.chatFileList && { chatFileList: asked.chatFileList }),
    ...(asked?.url && { url: asked.url, type: asked.type }),
    ...(asked?.imageFileList && { imageFileList: asked.imageFileList }),
    ...buildNewLineAttachmentProps(files.length > 0 ? { fileList: files } : { artifacts: data.artifacts }),
  }
}

/** When the answer began, on this machine's clock. Differences are taken between the service's own times. */
export function computeLiveStartedAt(
  request: ChatRecord | undefined,
  response: ChatRecord | undefined,
  timestamp: unknown,
  now: number,
): number {
  // A time after `now` would make the answer's age negative, so it is worked out anew.
  const known = request?.liveStartedAtMs
  if (typeof known === 'number' && known >= 0 && known <= now) return known
  // A missing time gives NaN, which fails `>= 0` below and counts as 0. With times 5 s apart and a
  // recorded `elapsedMs` of 8,000, the larger wins and the result is `now - 8000`.
  const sinceBegin = (readTime(timestamp) ?? NaN) - (readTime(request?.responseCreatedAt) ?? NaN)
  const elapsed = request && response && isAnswerTo(request, response) ? elapsedOf(response) : 0
  return now - Math.max(sinceBegin >= 0 ? sinceBegin : 0, elapsed)
}

/**
 * The reply must carry a `reqId` of its own; one without is refused before anything is compared.
 */
const isAnswerTo = (request: ChatRecord, response: ChatRecord): boolean =>
  response.reqId !== undefined &&
  response.reqId === firstText(request.sameReqId, request.id) &&
  agree(request.chatId, response.chatId) &&
  agree(request.requestId, response.requestId)

function elapsedOf(response: ChatRecord): number {
  const elapsed = response.origin === 'resp' ? response.newLineData?.donePayload?.elapsedMs : undefined
  return typeof elapsed === 'number' ? elapsed : 0
}

/**
 * Corrects the start by the service's times at a heartbeat, since frames told again arrive much
 * faster than they were first sent.
 */
function withServiceClock(
  state: NewLineStreamState,
  { responseStartedAtMs = NaN }: StreamReconnectState,
  data: Fields,
): NewLineStreamState {
  const elapsed = (readTime(data.timestamp) ?? NaN) - responseStartedAtMs
  // Written as a negation so that NaN is caught too; `elapsed < 0` would let it through into
  // `liveStartedAtMs`.
  if (!(elapsed >= 0)) return state
  const now = Date.now()
  // The start only ever moves earlier, so the time shown as elapsed doesn't jump back.
  return { ...state, liveStartedAtMs: Math.min(state.liveStartedAtMs ?? now, now - elapsed) }
}
