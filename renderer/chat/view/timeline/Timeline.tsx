import { memo } from 'react'
import type { ChatSession } from '../../session/ChatSession'
import { Stretch } from './Stretch'
import { useTimeline } from './useTimeline'

/** Entries that are drawn together: the browser watches each stretch, which has its price when there are hundreds. */
const STRETCH = 5
/** So many entries fill the first screen. */
const SEEN_FIRST = 6

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  return Array.from({ length: Math.ceil(entries.length / STRETCH) }, (_, index) => {
    const stretch = entries.slice(index * STRETCH, (index + 1) * STRETCH)
    return (
      <Stretch
        key={index}
        session={session}
        entries={stretch}
        liveKey={stretch.some(({ key }) => key === `new:${liveKey}`) ? liveKey : undefined}
        seenFirst={(index + 1) * STRETCH > entries.length - SEEN_FIRST}
      />
    )
  })
})
