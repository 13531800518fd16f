import { memo } from 'react'
import type { ChatSession } from '../ChatSession'
import { Entry, Stretch } from '../nearby/Stretch'
import { textsOf } from '../turns/NewLineTurnList'
import { ConversationTurn } from './ConversationTurn'
import { LegacyMessage } from './LegacyMessage'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'

interface TimelineStretchProps {
  session: ChatSession
  entries: readonly TimelineEntry[]
  /** Key of the turn in this stretch that is being answered. */
  liveKey?: string
  seenFirst: boolean
}

export const TimelineStretch = memo(function TimelineStretch(props: TimelineStretchProps) {
  const { session, entries, liveKey, seenFirst } = props
  const texts = entries.flatMap((entry) => (entry.kind === 'legacy' ? entry.message.message : textsOf(entry.turn)))
  return (
    <Stretch texts={texts} seenFirst={seenFirst}>
      {entries.map((entry) => (
        <Entry key={placeOf(entry)}>
          {entry.kind === 'legacy' ? (
            <LegacyMessage message={entry.message} index={entry.index} />
          ) : (
            <ConversationTurn session={session} turn={entry.turn} live={entry.turn.key === liveKey} />
          )}
        </Entry>
      ))}
    </Stretch>
  )
}, showsTheSame)

/** A new question gets its turn's key with its answer; drawn anew it would flicker. */
const placeOf = (entry: TimelineEntry): string => (entry.kind === 'newLine' && entry.turn.request?.id) || entry.key

/** Entries are made anew whenever the conversation grows; what they show stays the same objects. */
function showsTheSame(before: TimelineStretchProps, after: TimelineStretchProps): boolean {
  const isSame = (entry: TimelineEntry, position: number): boolean => {
    const other = before.entries[position]
    if (entry.kind === 'newLine') return other?.kind === 'newLine' && other.turn === entry.turn
    return other?.kind === 'legacy' && other.message === entry.message && other.index === entry.index
  }
  return (
    before.session === after.session &&
    before.liveKey === after.liveKey &&
    before.entries.length === after.entries.length &&
    after.entries.every(isSame)
  )
}
