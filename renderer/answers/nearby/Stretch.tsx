import { type ReactNode, useEffect, useRef } from 'react'
import css from './nearby.module.css'
import { useNearScreen } from './useNearScreen'

/** Entries that are drawn together: the browser watches each stretch, which has its price when there are hundreds. */
const LENGTH = 5
/** So many entries fill the first screen of a conversation, which opens at its end. */
const SEEN_FIRST = 6

interface StretchProps {
  /** What the children say. */
  texts: readonly string[]
  /** Seen as soon as the conversation opens. */
  seenFirst: boolean
  children: ReactNode
}

/**
 * A part of a long conversation that is drawn while it is near the screen. Elsewhere its plain text stands in: it costs
 * next to nothing, and search, selection and screen readers find it.
 */
export function Stretch({ texts, seenFirst, children }: StretchProps) {
  const [ref, near] = useNearScreen(seenFirst)
  // while it is drawn its true height counts: an estimate that grows with an answer would lay out the page at every frame
  const height = near ? 0 : texts.reduce((sum, text) => sum + estimateHeight(text), 0)
  return (
    <div ref={ref} data-near={near} className={css.stretch} style={{ containIntrinsicBlockSize: `auto ${height}px` }}>
      {near ? children : <PlainText texts={texts} />}
    </div>
  )
}

/** Megabytes of text in a long conversation would hold up its opening: they are put in while the page has nothing to do. */
function PlainText({ texts }: { texts: readonly string[] }) {
  const element = useRef<HTMLDivElement>(null)
  useEffect(() => {
    const task = requestIdleCallback(() => element.current?.replaceChildren(texts.join('\n\n')))
    return () => cancelIdleCallback(task)
  }, [texts])
  return <div ref={element} className={css.entry} />
}

/** One question or one answer. */
export const Entry = ({ children }: { children: ReactNode }) => <div className={css.entry}>{children}</div>

/** Good enough for the scroll bar; the browser remembers the true height once it has drawn the stretch. */
const estimateHeight = (text: string): number => 60 + Math.ceil(text.length / 42) * 26

export const intoStretches = <T,>(entries: readonly T[]): { part: T[]; seenFirst: boolean }[] =>
  Array.from({ length: Math.ceil(entries.length / LENGTH) }, (_, index) => ({
    part: entries.slice(index * LENGTH, (index + 1) * LENGTH),
    seenFirst: (index + 1) * LENGTH > entries.length - SEEN_FIRST,
  }))
