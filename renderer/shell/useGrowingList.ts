import { useEffect, useRef, useState, type RefObject } from 'react'

const FIRST = 20
const STEP = 50

/** The first part of a long list. More comes before the user reaches its end, which `end` marks. */
export function useGrowingList<Entry>(list: readonly Entry[]): {
  shown: Entry[]
  end: RefObject<HTMLDivElement | null>
} {
  const [count, setCount] = useState(FIRST)
  const end = useRef<HTMLDivElement>(null)
  const hasMore = count < list.length
  useEffect(() => {
    if (!hasMore || !end.current) return
    const observer = new IntersectionObserver(
      (entries) => {
        if (entries.some(({ isIntersecting }) => isIntersecting)) setCount((before) => before + STEP)
      },
      { rootMargin: '600px' },
    )
    observer.observe(end.current)
    return () => observer.disconnect()
  }, [hasMore, count])
  return { shown: list.slice(0, count), end }
}
