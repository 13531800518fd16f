import { type ChatRecord, type NewLineTurn, firstText } from '../../conversation'

export type TimelineEntry =
  | { kind: 'newLine'; key: string; order: number; turn: NewLineTurn }
  /** `index` is the message's place in the list, which begins with the newest. */
  | { kind: 'legacy'; key: string; order: number; message: ChatRecord; index: number }

/** Turns and messages of the older protocol in the order of the conversation. */
export function mergeTurnsWithLegacyMessages(
  turns: readonly NewLineTurn[],
  legacyMessages: readonly ChatRecord[],
): TimelineEntry[] {
  const turnIds = new Set(turns.flatMap(({ request }) => (request ? idsOf(request) : [])))
  const entries = turns.map((turn, index): TimelineEntry => {
    const order = turn.request?.conversationOrder ?? turn.response?.conversationOrder ?? index
    return { kind: 'newLine', key: `new:${turn.key}`, turn, order }
  })
  legacyMessages.toReversed().forEach((message, position) => {
    const isTurn = message.origin === 'req' && idsOf(message).some((id) => turnIds.has(id))
    if (message.newLineData || isTurn) return
    entries.push({
      kind: 'legacy',
      key: `legacy:${firstText(message.sid, message.id, position)}`,
      message,
      index: legacyMessages.length - 1 - position,
      order: message.conversationOrder ?? turns.length + position,
    })
  })
  // the sort keeps the sequence of equals
  return entries.sort((one, other) => one.order - other.order)
}

const idsOf = ({ id, reqId, sameReqId }: ChatRecord): string[] =>
  [id, reqId, sameReqId].map((value) => firstText(value)).filter((value) => value !== '')
