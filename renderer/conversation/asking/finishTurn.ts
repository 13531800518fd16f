import type { ChatAnswerRecord, ChatQuestionRecord, NewLineTurn } from '../records'
import type { NewLineStreamState } from '../stream'
import { buildConversationTurns } from '../turns'

/** The turns with the one that has just been answered. */
export function finishTurn(
  turns: NewLineTurn[],
  request: ChatQuestionRecord,
  stream: NewLineStreamState,
): NewLineTurn[] {
  const all = buildConversationTurns({ historyTurns: turns, liveRequest: request, liveStream: stream })
  const index = all.findIndex((turn, position) => turn !== turns[position])
  const finished = all[index]
  return finished ? all.with(index, { ...finished, response: responseOf(finished, stream) }) : all
}

function responseOf({ key, request }: NewLineTurn, stream: NewLineStreamState): ChatAnswerRecord {
  const { sid, reqId, requestId } = stream.session ?? {}
  return {
    origin: 'resp',
    sid: sid || reqId || requestId || '',
    reqId: key,
    requestId,
    chatId: request?.chatId,
    conversationOrder: request?.conversationOrder,
    message: stream.answer,
    terminalStatus: statusOf(stream),
    newLineData: stream,
  }
}

function statusOf({ cancelled, error }: NewLineStreamState): ChatAnswerRecord['terminalStatus'] {
  if (cancelled) return 'CANCELLED'
  return error ? 'FAILED' : 'DONE'
}
