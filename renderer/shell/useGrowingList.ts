import { startTransition, useEffect, useRef, useState, type RefObject } from 'react'
import { watchSight } from './utilities/watchSight'

const FIRST = 20
const STEP = 20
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
    return watchSight(
      end.current,
      ({ isIntersecting }) => {
        // in small steps, between which the page answers
        if (isIntersecting) startTransition(() => setGrown((before) => before + STEP))
      },
      { rootMargin: AHEAD, scrollMargin: AHEAD },
    )
  }, [hasMore, count])
  return { shown: list.slice(0, count), end }
}
