import { startTransition, useEffect, useRef, useState, type RefObject } from 'react'

const FIRST = 20
const STEP = 50
/** Before the end comes into sight; of the window, and of an area in it that scrolls. */
const AHEAD = '600px'

/**
 * The first part of a long list. More comes before the user reaches its end, which `end` marks.
 * @param least so many are there in any case
 */
export function useGrowingList<Entry>(
  list: readonly Entry[],
  least = FIRST,
): {
  shown: Entry[]
  end: RefObject<HTMLDivElement | null>
} {
  const [grown, setGrown] = useState(0)
  const count = least + grown
  const end = useRef<HTMLDivElement>(null)
  const hasMore = count < list.length
  useEffect(() => {
    if (!hasMore || !end.current) return
    const observer = new IntersectionObserver(
      (entries) => {
        if (!entries.some(({ isIntersecting }) => isIntersecting)) return
        // in small steps, between which the page answers
        startTransition(() => setGrown((before) => before + STEP))
      },
      { rootMargin: AHEAD, scrollMargin: AHEAD },
    )
    observer.observe(end.current)
    return () => observer.disconnect()
  }, [hasMore, count])
  return { shown: list.slice(0, count), end }
}
