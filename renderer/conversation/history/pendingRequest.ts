/*
 * Joins an answer that is still running with the history stored so far. `mergePendingRequest`
 * finds the turn and settles its key, builds a question record under that key, and returns it
 * apart from the list, which loses the stored question and at most one stored answer.
 */
import type { ChatQuestionRecord, ChatRecord } from '../records'
import { agree, findHistoryTurnIndex, resolveHistoryTurnKey, type StreamReconnectState, type TurnIds } from '../stream'
import { type Fields, firstText } from '../values'

/** The question of a running answer, as a reconnect tells it. */
export interface PendingRequest
  extends TurnIds, Partial<Pick<StreamReconnectState, 'question' | 'attachmentProps' | 'responseStartedAtMs'>> {
  responseCreatedAt?: string
  liveStartedAtMs?: number
}

/** A question record for an answer that came without one. */
export function buildTurnRequest(pending: PendingRequest): ChatQuestionRecord {
  const { turnKey, reqId, requestId, conversationId, question = '', responseCreatedAt, liveStartedAtMs } = pending
  const ownId = reqId || requestId
  // The turn's key goes before the service's ids: with turn key `a:user-2` and `reqId` `a`, the
  // record is named by the first and keeps `a` as `sourceReqId`.
  const key = turnKey || ownId || ''
  return {
    ...pending.attachmentProps,
    id: key,
    reqId: key,
    sameReqId: key,
    sameId: key,
    ...(ownId && ownId !== key && { sourceReqId: ownId }),
    requestId,
    brotherIds: key ? [key] : [],
    chatId: conversationId,
    message: question,
    origin: 'req',
    ...(responseCreatedAt !== undefined && { responseCreatedAt }),
    ...(liveStartedAtMs !== undefined && { liveStartedAtMs }),
  }
}

/** Whether the record can be the answer of that turn. */
export function isTurnResponse(record: ChatRecord | undefined, ids: TurnIds): boolean {
  if (!record) return false
  const { origin, needDraw, sameReqId, id, sid, newLineData }: Fields = record
  // A divider or the ids of a question rule a record out, before its `origin` or answer fields are
  // looked at.
  if (needDraw === true || origin === 'req' || sameReqId || id) return false
  if (origin !== 'resp' && !sid && !newLineData) return false
  const key = ids.turnKey || ids.reqId || ids.requestId
  return agree(record.reqId, key) && agree(record.chatId, ids.conversationId)
}

/** Takes the question of a running answer, and what was stored of the answer, out of the history. */
export function mergePendingRequest(
  records: ChatRecord[],
  pending: PendingRequest,
): { historyList: ChatRecord[]; requestItem: ChatQuestionRecord } {
  const index = findHistoryTurnIndex(records, pending)
  const turnKey = resolveHistoryTurnKey(records, pending, index)
  const ids = { ...pending, turnKey }
  const requestItem = buildTurnRequest(ids)
  const stored = records[index]
  // Without a stored question at that place nothing is removed, and the question is built from the
  // pending ids alone.
  if (stored?.origin !== 'req') return { historyList: records, requestItem }

  const named = records.findIndex(
    (record, position) => position > index && firstText(record.reqId) === turnKey && isTurnResponse(record, ids),
  )
  // An answer that bears the turn's key may stand anywhere after the question; failing that, only
  // the very next record is considered. If neither fits, this is -1, which matches no position, so
  // only the question is taken out.
  const stale = named < 0 && isTurnResponse(records[index + 1], ids) ? index + 1 : named
  // Pending values win over stored ones, with two exceptions: an empty question falls back to the
  // stored text, and a stored `responseCreatedAt` is kept.
  return {
    historyList: records.filter((_record, position) => position !== index && position !== stale),
    requestItem: {
      ...stored,
      ...requestItem,
      message: requestItem.message || stored.message,
      ...(stored.responseCreatedAt !== undefined && { responseCreatedAt: stored.responseCreatedAt }),
    },
  }
}
