import { useMemo } from 'react'
import type { NewLineTurn } from '../records'
import { type ChatSession, type ChatState, useChat } from '../ChatSession'
import { buildConversationTurns } from '../turns'
import { mergeTurnsWithLegacyMessages } from './mergeTurnsWithLegacyMessages'

/** Several components ask for the same state. */
const liveTurns = new WeakMap<ChatState, NewLineTurn | undefined>()

/** The running answer as a turn; it may continue one of the history. */
export function liveTurnOf(state: ChatState): NewLineTurn | undefined {
  if (!state.live) return undefined
  if (!liveTurns.has(state)) {
    const { request, stream } = state.live
    const turns = buildConversationTurns({ historyTurns: state.turns, liveRequest: request, liveStream: stream })
    const live = turns.find((turn, index) => turn !== state.turns[index])
    liveTurns.set(state, live)
  }
  return liveTurns.get(state)
}

/** The newest question has been sent, and nothing came back yet. */
export const isWaiting = ({ live, mergedList, answerComplete, answerLoading }: ChatState): boolean =>
  !live && mergedList[0]?.origin === 'req' && (answerLoading || !answerComplete)

const isRecovering = (state: ChatState): boolean => state.pending && !state.live && !isWaiting(state)

/** What the conversation consists of. It stays the same object while an answer streams. */
export function useTimeline(session: ChatSession) {
  const turns = useChat(session, (state) => state.turns)
  const messages = useChat(session, (state) => state.mergedList)
  const liveKey = useChat(session, (state) => liveTurnOf(state)?.key)
  const recoveryPending = useChat(session, isRecovering)
  return useMemo(() => {
    const historyTurns = buildConversationTurns({ historyTurns: turns, recoveryPending })
    const live = liveTurnOf(session.state)
    const place = historyTurns.findIndex(({ key }) => key === live?.key)
    const all = live ? historyTurns.toSpliced(place < 0 ? historyTurns.length : place, 1, live) : historyTurns
    return { entries: mergeTurnsWithLegacyMessages(all, messages), liveKey }
  }, [session, turns, messages, liveKey, recoveryPending])
}
