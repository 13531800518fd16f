/*
 * Splits the merged entries of a conversation into stretches, and decides for all of them together
 * whether media must wait for a press.
 */
import { memo, useContext, useMemo } from 'react'
import { type ChatSession, isAboutPages, useChat } from '../../conversation'
import { MediaOnPress } from '../../markdown'
import { useStretches } from '../nearby/useStretches'
import { isReadingPages, readsPages } from './readsPages'
import { TimelineStretch } from './TimelineStretch'
import { useTimeline } from './useTimeline'

/** All questions and answers in order. A streaming answer draws itself, not the timeline around it. */
export const Timeline = memo(function Timeline({ session }: { session: ChatSession }) {
  const { entries, liveKey } = useTimeline(session)
  const isCareful = useContext(MediaOnPress)
  const chatId = useChat(session, (state) => state.chatId)
  const isReading = useChat(session, isReadingPages)
  // One reason is enough. A true value from further up can't be undone here, and readsPages looks
  // through the entries again only when one of the dependencies changes.
  const mediaOnPress = useMemo(
    () => isCareful || isReading || isAboutPages(chatId) || readsPages(entries),
    [isCareful, isReading, chatId, entries],
  )
  // An empty place draws nothing but still counts in the index, so the keys of later stretches
  // don't shift. Only the stretch that holds the live turn gets liveKey; the others keep undefined
  // and needn't be drawn again when it changes.
  const shown = useStretches(entries).map(
    (stretch, index) =>
      stretch && (
        <TimelineStretch
          key={index}
          session={session}
          entries={stretch.part}
          liveKey={
            stretch.part.some((entry) => entry.kind === 'newLine' && entry.turn.key === liveKey) ? liveKey : undefined
          }
          seenFirst={stretch.seenFirst}
        />
      ),
  )
  return <MediaOnPress value={mediaOnPress}>{shown}</MediaOnPress>
})
