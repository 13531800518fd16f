import { memo, startTransition, useEffect, useState } from 'react'
import type { ChatSession } from '../ChatSession'
import { intoStretches } from '../nearby/Stretch'
import { TimelineStretch } from './TimelineStretch'
import { useTimeline } from './useTimeline'

/** So many stretches fill the screen. The others of a long conversation come in right after them. */
const FIRST = 4

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  const [isWhole, setWhole] = useState(false)
  const hasEntries = entries.length > 0
  useEffect(() => {
    if (!hasEntries) return
    const timer = setTimeout(() => startTransition(() => setWhole(true)))
    return () => clearTimeout(timer)
  }, [hasEntries])

  const stretches = intoStretches(entries)
  const begin = isWhole ? 0 : stretches.length - FIRST
  return stretches.map(
    ({ part, seenFirst }, index) =>
      index >= begin && (
        <TimelineStretch
          key={index}
          session={session}
          entries={part}
          liveKey={part.some((entry) => entry.kind === 'newLine' && entry.turn.key === liveKey) ? liveKey : undefined}
          seenFirst={seenFirst}
        />
      ),
  )
})
