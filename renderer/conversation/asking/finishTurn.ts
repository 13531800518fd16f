/*
 * Turns an ended stream into a stored turn: the shared turn builder merges question and stream
 * into the history, and the turn it changed or added gets an answer record made from the stream.
 */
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
  // Turns that the builder left alone are recognised by object identity, so the first differing
  // one is the turn just answered.
  const index = all.findIndex((turn, position) => turn !== turns[position])
  const finished = all[index]
  return finished ? all.with(index, { ...finished, response: responseOf(finished, stream) }) : all
}

/** The same while it comes and when it has become a turn. */
export function answerId({ session }: NewLineStreamState): string {
  const { sid, reqId, requestId } = session ?? {}
  // With "||" an empty sid also falls through to the next id.
  return sid || reqId || requestId || ''
}

function responseOf({ key, request }: NewLineTurn, stream: NewLineStreamState): ChatAnswerRecord {
  return {
    origin: 'resp',
    sid: answerId(stream),
    reqId: key,
    requestId: stream.session?.requestId,
    chatId: request?.chatId,
    conversationOrder: request?.conversationOrder,
    message: stream.answer,
    terminalStatus: statusOf(stream),
    newLineData: stream,
  }
}

function statusOf({ cancelled, error }: NewLineStreamState): ChatAnswerRecord['terminalStatus'] {
  // A cancelled stream that also carries an error counts as cancelled.
  if (cancelled) return 'CANCELLED'
  return error ? 'FAILED' : 'DONE'
}
