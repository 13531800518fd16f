import { useEffect, useState } from 'react'

/** Milliseconds until the next one. */
const PAUSE = 30

/** How many of some things to draw: those that come at once, as of a report that is opened, don't hold up the page. */
export function useOneByOne(count: number, first: number): number {
  const [most, setMost] = useState(first)
  const isMore = most < count
  useEffect(() => {
    if (!isMore) return
    const timer = setTimeout(() => setMost(most + 1), PAUSE)
    return () => clearTimeout(timer)
  }, [most, isMore])
  return Math.min(most, count)
}
