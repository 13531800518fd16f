import { useMemo } from 'react'
import type { NewLineTurn } from '../../records'
import { type ChatSession, type ChatState, useChat } from '../../session/ChatSession'
import { buildConversationTurns } from '../../turns'
import { mergeTurnsWithLegacyMessages } from './mergeTurnsWithLegacyMessages'

/** Several components ask for the same state. */
const liveTurns = new WeakMap<ChatState, NewLineTurn | undefined>()

/** The running answer as a turn; it may continue one of the history. */
export function liveTurnOf(state: ChatState): NewLineTurn | undefined {
  if (!state.live) return undefined
  if (!liveTurns.has(state)) {
    const { request, stream } = state.live
    const turns = buildConversationTurns({ historyTurns: state.turns, liveRequest: request, liveStream: stream })
    liveTurns.set(
      state,
      turns.find((turn, index) => turn !== state.turns[index]),
    )
  }
  return liveTurns.get(state)
}

/** What the conversation consists of. It stays the same object while an answer streams. */
export function useTimeline(session: ChatSession) {
  const turns = useChat(session, (state) => state.turns)
  const messages = useChat(session, (state) => state.mergedList)
  const liveKey = useChat(session, (state) => liveTurnOf(state)?.key)
  return useMemo(() => {
    const live = liveTurnOf(session.state)
    const replaced = turns.findIndex((turn) => turn.key === live?.key)
    const all = live ? turns.toSpliced(replaced < 0 ? turns.length : replaced, 1, live) : turns
    return { entries: mergeTurnsWithLegacyMessages(all, messages), liveKey }
  }, [session, turns, messages, liveKey])
}
