import { normalizeTurnAttachments } from '../attachments'
import type { ChatQuestionRecord, NewLineTurn } from '../records'
import { agree, progressOf } from '../stream'
import type { NewLineProcessItem, NewLineStreamState } from '../stream/types'
import { firstText } from '../values'

interface Conversation {
  historyTurns?: NewLineTurn[]
  liveRequest?: ChatQuestionRecord | null
  liveStream?: NewLineStreamState | null
  /** A running answer is being looked for. */
  recoveryPending?: boolean
}

/** The turns as shown: those of the history with the live one in its place. Turns that don't change stay the same objects. */
export function buildConversationTurns(conversation: Conversation): NewLineTurn[] {
  const { historyTurns = [], liveRequest, liveStream, recoveryPending = false } = conversation
  const last = historyTurns.at(-1)
  if (!liveRequest) {
    if (!recoveryPending || !last || last.error || last.cancelled) return historyTurns
    return [...historyTurns.slice(0, -1), { ...last, recovering: true }]
  }
  if (liveStream?.mode === 'legacy') return historyTurns
  const live = liveTurn(liveRequest, liveStream)
  const index = historyTurns.findIndex(({ key }) => key === live.key)
  const stored = historyTurns[index]
  return stored ? historyTurns.with(index, inPlaceOf(stored, live)) : [...historyTurns, live]
}

function liveTurn(request: ChatQuestionRecord, stream?: NewLineStreamState | null): NewLineTurn {
  return {
    key: stream?.historyTurnKey || stream?.session?.reqId || newLineTurnKey(request, 'live'),
    chatId: stream?.session?.conversationId || request.chatId || null,
    request,
    response: null,
    processItems: stream?.processItems ?? [],
    tools: stream?.tools ?? [],
    reasoning: stream?.reasoning ?? '',
    answer: stream?.answer ?? '',
    donePayload: stream?.donePayload ?? null,
    error: stream?.error ?? null,
    streaming: !stream?.done,
    cancelled: stream?.cancelled ?? false,
    liveStartedAtMs: stream?.liveStartedAtMs,
  }
}

/** What the history had of a running answer stays until its replay has come as far. */
function inPlaceOf(stored: NewLineTurn, live: NewLineTurn): NewLineTurn {
  const request = live.request && mergeTurnRequest(stored.request, live.request)
  const { error } = live
  const isCut = live.streaming || error?.reason === 'transport_error'
  const arrived = error && live.answer === error.message ? { ...live, answer: '' } : live
  if (!isCut || progressOf(arrived) >= progressOf(stored)) return { ...live, request }
  const { processItems, tools, reasoning, answer } = stored
  return { ...live, request, processItems, tools, reasoning, answer: answer || arrived.answer }
}

export const newLineTurnKey = (request: ChatQuestionRecord | null, fallback: string): string =>
  firstText(request?.reqId, request?.sameReqId, request?.id, fallback)

/** The later record of a question, with the files of the earlier one when it names none. */
export function mergeTurnRequest(earlier: ChatQuestionRecord | null, later: ChatQuestionRecord): ChatQuestionRecord {
  if (!earlier || !agree(earlier.chatId, later.chatId) || !agree(earlier.requestId, later.requestId)) return later
  if (normalizeTurnAttachments(later).length > 0 || normalizeTurnAttachments(earlier).length === 0) return later
  const { artifacts, chatFileList, attachmentUrls, url, type, imageFileList } = earlier
  const files = Object.entries({ artifacts, chatFileList, attachmentUrls, url, type, imageFileList })
  return { ...later, ...Object.fromEntries(files.filter(([, value]) => value !== undefined)) }
}

/**
 * What of a turn is the answer, and what the way to it. The text since the last tool step is the answer's beginning as
 * long as no such step follows, and all there is of it when the service gave up.
 */
export function splitTurn(turn: Pick<NewLineTurn, 'answer' | 'processItems' | 'streaming' | 'error'>): {
  answer: string
  processItems: NewLineProcessItem[]
} {
  const { processItems, streaming, error } = turn
  const answer = turn.answer === error?.message ? '' : turn.answer
  if (answer || (!streaming && !error)) return { answer, processItems }
  const begin = processItems.findLastIndex(({ type }) => type === 'tool') + 1
  const texts = processItems.slice(begin).filter(({ type }) => type === 'message')
  if (texts.length === 0) return { answer, processItems }
  return {
    answer: texts.map(({ content = '' }) => content).join(''),
    processItems: processItems.filter((item) => !texts.includes(item)),
  }
}
