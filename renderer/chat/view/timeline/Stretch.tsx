import { memo } from 'react'
import type { ChatSession } from '../../session/ChatSession'
import { ConversationTurn } from './ConversationTurn'
import { LegacyMessage } from './LegacyMessage'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'
import css from './timeline.module.css'
import { useNearScreen } from './useNearScreen'

interface StretchProps {
  session: ChatSession
  entries: readonly TimelineEntry[]
  liveKey?: string
  seenFirst: boolean
}

/**
 * A few neighbouring entries of the conversation, drawn while they are near the screen. Elsewhere their plain text stands
 * in: it costs next to nothing, and search, selection and screen readers find it.
 */
export const Stretch = memo(function Stretch({ session, entries, liveKey, seenFirst }: StretchProps) {
  const [ref, near] = useNearScreen(seenFirst)
  const height = entries.reduce((sum, entry) => sum + estimateHeight(entry), 0)
  return (
    <div ref={ref} data-near={near} className={css.stretch} style={{ containIntrinsicBlockSize: `auto ${height}px` }}>
      {near ? (
        entries.map((entry) => (
          <div key={entry.key} className={css.entry}>
            <Entry session={session} entry={entry} liveKey={liveKey} />
          </div>
        ))
      ) : (
        <div className={css.plain}>{entries.flatMap(textsOf).join('\n\n')}</div>
      )}
    </div>
  )
}, isSameStretch)

/** Entries are made anew whenever the conversation grows; what they show stays the same objects. */
function isSameStretch(before: StretchProps, after: StretchProps): boolean {
  const isSame = (entry: TimelineEntry, index: number): boolean => {
    const other = before.entries[index]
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

interface EntryProps {
  session: ChatSession
  entry: TimelineEntry
  liveKey?: string
}

const Entry = ({ session, entry, liveKey }: EntryProps) =>
  entry.kind === 'legacy' ? (
    <LegacyMessage message={entry.message} index={entry.index} />
  ) : (
    <ConversationTurn session={session} turn={entry.turn} live={entry.turn.key === liveKey} />
  )

/** Question and answer. */
function textsOf(entry: TimelineEntry): string[] {
  if (entry.kind === 'legacy') return [entry.message.message]
  return [entry.turn.request?.message ?? '', entry.turn.answer]
}

/** Good enough for the scroll bar; the browser remembers the true height once it has drawn the entry. */
function estimateHeight(entry: TimelineEntry): number {
  return textsOf(entry).reduce((sum, text) => sum + 60 + Math.ceil(text.length / 42) * 26, 0)
}
