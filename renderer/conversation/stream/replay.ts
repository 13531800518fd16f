import type { ChatRecord } from '../records'
import type { StreamReconnectState } from './reconnectState'
import type { NewLineStreamState } from './types'

/** What a reader sees of an answer. */
type Content = Pick<NewLineStreamState, 'processItems' | 'tools' | 'answer'>

/**
 * How far an answer has come: grows with every piece of text and every step of a tool, and is the same for the same
 * point of the same answer however it was cut into frames. Status lines don't count, since the history drops them.
 */
export function progressOf({ processItems, tools, answer }: Content): number {
  const texts = processItems.filter(({ type }) => type !== 'status').map(({ content = '' }) => content)
  const finished = tools.filter(({ streaming }) => !streaming)
  return [answer, ...texts].reduce((sum, text) => sum + text.length, 0) + tools.length + finished.length
}

/** While an answer is told again from its start, what was shown stays until the replay has come as far. */
export function keepShown(shown: NewLineStreamState, replayed: NewLineStreamState): NewLineStreamState {
  const started = [shown.liveStartedAtMs, replayed.liveStartedAtMs].filter((time) => time !== undefined)
  const next = started.length > 0 ? { ...replayed, liveStartedAtMs: Math.min(...started) } : replayed
  if (replayed.done || progressOf(replayed) >= progressOf(shown)) return next
  const { processItems, tools, reasoning, answer, pendingAnswer } = shown
  return { ...next, processItems, tools, reasoning, answer, pendingAnswer }
}

/**
 * Whether a reconnect found another answer than the one being shown or asked for.
 * @param earlier questions and answers, of which a stopped one may still be given
 */
export function isOtherAnswer(
  found: Pick<StreamReconnectState, 'reqId' | 'requestId' | 'question'>,
  shown: NewLineStreamState,
  earlier: ChatRecord[],
  asked?: string,
): boolean {
  const { session } = shown
  if (session?.reqId || session?.requestId)
    return session.reqId !== found.reqId && session.requestId !== found.requestId
  const name = found.requestId || found.reqId
  return earlier.some(({ origin, reqId, requestId, message }) =>
    origin === 'resp'
      ? name === (requestId || reqId)
      : found.question !== '' && message === found.question && message !== asked,
  )
}
