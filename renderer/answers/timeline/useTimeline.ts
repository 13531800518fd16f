import { useMemo } from 'react'
import {
  placeOfAnswer,
  type ChatRecord,
  type NewLineTurn,
  type ChatSession,
  type ChatState,
  useChat,
  buildConversationTurns,
} from '../../conversation'
import { mergeTurnsWithLegacyMessages, type TimelineEntry } from './mergeTurnsWithLegacyMessages'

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
export const isWaiting = (state: ChatState): boolean => {
  const { live, mergedList, answerComplete, answerLoading } = state
  return !live && !hasBegun(state) && mergedList[0]?.origin === 'req' && (answerLoading || !answerComplete)
}

/** An answer of the older protocol is running, and there is something of it to show. */
const hasBegun = ({ legacy }: ChatState): boolean => {
  if (!legacy) return false
  const { text, report, media, audio, thinking, steps, periods, tools } = legacy
  return (
    text.trim() !== '' || [report, media, audio, thinking, steps, periods[0], tools[0]].some(Boolean) || audio === ''
  )
}

const isRecovering = (state: ChatState): boolean => state.pending && !state.live && !isWaiting(state)

/** What the conversation consists of. It stays the same object while an answer streams. */
export function useTimeline(session: ChatSession) {
  const turns = useChat(session, (state) => state.turns)
  const messages = useChat(session, (state) => state.mergedList)
  const liveKey = useChat(session, (state) => liveTurnOf(state)?.key)
  const recoveryPending = useChat(session, isRecovering)
  const isLegacyRunning = useChat(session, hasBegun)
  return useMemo(() => {
    const historyTurns = buildConversationTurns({ historyTurns: turns, recoveryPending })
    const live = liveTurnOf(session.state)
    const place = historyTurns.findIndex(({ key }) => key === live?.key)
    const all = live ? historyTurns.toSpliced(place < 0 ? historyTurns.length : place, 1, live) : historyTurns
    const entries = mergeTurnsWithLegacyMessages(all, messages)
    const [question] = messages
    if (isLegacyRunning && question) entries.push(runningEntry(question))
    return { entries, liveKey }
  }, [session, turns, messages, liveKey, recoveryPending, isLegacyRunning])
}

function runningEntry(question: ChatRecord): TimelineEntry {
  const message: ChatRecord = { origin: 'resp', message: '', shownAs: placeOfAnswer(question) }
  return { kind: 'legacy', key: 'legacy:running', order: Infinity, message, index: -1 }
}
