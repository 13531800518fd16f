import { memo } from 'react'
import type { ChatSession } from '../ChatSession'
import { intoStretches } from '../nearby/Stretch'
import { TimelineStretch } from './TimelineStretch'
import { useTimeline } from './useTimeline'

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  return intoStretches(entries).map(({ part, seenFirst }, index) => (
    <TimelineStretch
      key={index}
      session={session}
      entries={part}
      liveKey={part.some((entry) => entry.kind === 'newLine' && entry.turn.key === liveKey) ? liveKey : undefined}
      seenFirst={seenFirst}
    />
  ))
})
