import { memo, useContext } from 'react'
import { MediaOnPress } from '../../markdown'
import type { ChatSession } from '../ChatSession'
import { intoStretches } from '../nearby/Stretch'
import type { TimelineEntry } from './mergeTurnsWithLegacyMessages'
import { TimelineStretch } from './TimelineStretch'
import { useTimeline } from './useTimeline'

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  const isAboutPage = useContext(MediaOnPress) || entries.some(namesWebPage)
  const stretches = intoStretches(entries).map(({ part, seenFirst }, index) => (
    <TimelineStretch
      key={index}
      session={session}
      entries={part}
      liveKey={part.some((entry) => entry.kind === 'newLine' && entry.turn.key === liveKey) ? liveKey : undefined}
      seenFirst={seenFirst}
    />
  ))
  return <MediaOnPress value={isAboutPage}>{stretches}</MediaOnPress>
})

const namesWebPage = (entry: TimelineEntry): boolean => {
  const question = entry.kind === 'newLine' ? entry.turn.request : entry.message
  return question?.origin === 'req' && /https?:\/\//i.test(question.message)
}
