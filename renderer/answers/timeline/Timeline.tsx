import { memo, useContext, useEffect, useMemo, useState } from 'react'
import type { ChatSession } from '../../conversation'
import { MediaOnPress } from '../../markdown'
import { intoStretches } from '../nearby/Stretch'
import { readsPages } from './readsPages'
import { TimelineStretch } from './TimelineStretch'
import { useTimeline } from './useTimeline'

/** So many stretches fill the screen. The others of a long conversation come in right after them, some at a time. */
const FIRST = 4
const MORE = 60

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  const isCareful = useContext(MediaOnPress)
  const mediaOnPress = useMemo(() => isCareful || readsPages(entries), [isCareful, entries])
  const [most, setMost] = useState(FIRST)
  const stretches = intoStretches(entries)
  const { length } = stretches
  useEffect(() => {
    if (length === 0 || most === Infinity) return
    const timer = setTimeout(() => setMost(most + MORE < length ? most + MORE : Infinity))
    return () => clearTimeout(timer)
  }, [length, most])

  const begin = length - most
  const shown = stretches.map(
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
  return <MediaOnPress value={mediaOnPress}>{shown}</MediaOnPress>
})
