import type { ChatRecord } from '../records'
import { firstText } from '../values'

/** Names by which an answer is found among the stored ones; any may be missing. */
export interface TurnIds {
  turnKey?: string
  reqId?: string
  requestId?: string
  conversationId?: string
}

const keyOf = ({ sameReqId, id }: ChatRecord): string => firstText(sameReqId, id)

/** Two names contradict each other only when both are known. */
export const agree = (one: unknown, other: unknown): boolean =>
  !firstText(one) || !firstText(other) || firstText(one) === firstText(other)

/** Position of the question that the ids mean, the newest one first; -1 without one. */
export function findHistoryTurnIndex(history: ChatRecord[], ids: TurnIds): number {
  const { turnKey, reqId, requestId, conversationId } = ids
  return history.findLastIndex((record) => {
    const key = keyOf(record)
    if (!key || !agree(record.chatId, conversationId) || !agree(record.requestId, requestId)) return false
    if (turnKey) return key === turnKey
    const isSource = (firstText(record.sourceReqId) || key) === (reqId || requestId)
    return isSource || (!reqId && Boolean(requestId) && record.requestId === requestId)
  })
}

/** Under which key an answer is shown: that of its stored question, else one that nothing stored has. */
export function resolveHistoryTurnKey(
  history: ChatRecord[],
  ids: TurnIds,
  index = findHistoryTurnIndex(history, ids),
): string {
  const stored = history[index]
  const known = ids.turnKey || (stored && keyOf(stored))
  if (known) return known
  const base = ids.reqId || ids.requestId || ''
  const taken = new Set(history.map(({ sameReqId, id, sid }) => firstText(sameReqId, id, sid)))
  let key = base
  for (let count = 0; taken.has(key); count++) key = `${base}:recover-${ids.requestId || 'round'}-${count}`
  return key
}
