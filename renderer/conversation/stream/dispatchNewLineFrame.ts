import { type Fields, firstText, parseFields } from '../values'
import { recordNewLineFrameTiming, reduceNewLineEvent } from './reduceNewLineEvent'
import { mergeNewLineSession } from './state'
import type { NewLineFrame, NewLineStreamState } from './types'

export interface NewLineDispatchResult {
  /** False: the frame belongs to the older protocol, or doesn't say which one. */
  handled: boolean
  /** This frame completed the answer. */
  completed: boolean
  failed: boolean
  cancelled: boolean
  state: NewLineStreamState
}

/** Stands before the reducer: the first frame that names its protocol decides which one the stream speaks. */
export function dispatchNewLineFrame(state: NewLineStreamState, frame: NewLineFrame): NewLineDispatchResult {
  const result = { handled: false, completed: false, failed: false, cancelled: false, state }
  if (state.mode === 'legacy') return result
  const data = parseFields(frame.data)
  const chatType = data?.chatType
  const isPending = state.mode === 'pending'

  // frames that come after the end are swallowed
  if (!isPending && state.done) return { ...result, handled: true }
  if (chatType && chatType !== 'new_line') return { ...result, state: { ...state, mode: 'legacy' } }
  if (isPending && !chatType) return result

  const begun: NewLineStreamState = isPending
    ? { ...state, mode: 'new_line', liveStartedAtMs: state.liveStartedAtMs ?? Date.now() }
    : state
  if (data && !isPending && isForeign(state, data)) return { ...result, handled: true }
  const named = data ? { ...begun, session: mergeNewLineSession(begun.session, data) } : begun
  const next = reduceNewLineEvent(recordNewLineFrameTiming(named, data, frame.event), frame)
  return {
    handled: true,
    completed: !state.done && next.done && !next.error && !next.cancelled,
    failed: !state.error && next.error !== null,
    cancelled: !state.cancelled && next.cancelled,
    state: next,
  }
}

/** The frame belongs to another answer. Each answer has two names; either may be missing. */
function isForeign({ session }: NewLineStreamState, data: Fields): boolean {
  const pairs = [
    [session?.reqId, firstText(data.reqId)],
    [session?.requestId, firstText(data.requestId)],
  ].filter(([known, given]) => known && given)
  return pairs.length > 0 && pairs.every(([known, given]) => known !== given)
}
