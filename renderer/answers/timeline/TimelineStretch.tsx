/*
 * Draws a run of timeline entries, each as a legacy message or a newer turn, inside a Stretch that
 * also gets their plain texts. Its memo comparison looks at the contents of the entries, because
 * the list around them is rebuilt as the conversation grows.
 */
import { memo } from 'react'
import { textOfRecord, type ChatSession, firstText } from '../../conversation'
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
  // The texts follow the order of the entries, but one entry may add several.
  const texts = entries.flatMap((entry) =>
    entry.kind === 'legacy' ? textOfRecord(entry.message) : textsOf(entry.turn),
  )
  return (
    <Stretch texts={texts} seenFirst={seenFirst}>
      {entries.map((entry) => (
        <Entry key={placeOf(entry)}>
          {entry.kind === 'legacy' ? (
            <LegacyMessage session={session} message={entry.message} index={entry.index} />
          ) : (
            <ConversationTurn session={session} turn={entry.turn} live={entry.turn.key === liveKey} />
          )}
        </Entry>
      ))}
    </Stretch>
  )
}, showsTheSame)

/** What was asked here gets its final key with its answer; drawn anew it would flicker. */
function placeOf(entry: TimelineEntry): string {
  // The id of the question comes first, because it is there before the answer and outlasts a
  // change of the turn's key.
  if (entry.kind === 'newLine') return entry.turn.request?.id ?? entry.key
  const { origin, id, shownAs } = entry.message
  // For an answer the first value is false, so its key comes from shownAs or, failing that, from
  // the entry.
  return firstText(origin === 'req' && id, shownAs, entry.key)
}

/** Entries are made anew whenever the conversation grows; what they show stays the same objects. */
function showsTheSame(before: TimelineStretchProps, after: TimelineStretchProps): boolean {
  const isSame = (entry: TimelineEntry, position: number): boolean => {
    const other = before.entries[position]
    // Key and order aren't compared: the same turn object is enough.
    if (entry.kind === 'newLine') return other?.kind === 'newLine' && other.turn === entry.turn
    // The index has to match as well, because it counts from the newest message. When one is
    // added, the message at 0 moves to 1, and LegacyMessage would look up the wrong neighbours
    // with the old number.
    return other?.kind === 'legacy' && other.message === entry.message && other.index === entry.index
  }
  return (
    before.session === after.session &&
    before.liveKey === after.liveKey &&
    before.entries.length === after.entries.length &&
    after.entries.every(isSame)
  )
}
