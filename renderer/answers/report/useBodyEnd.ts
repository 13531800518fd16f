import { useEffect, useRef } from 'react'

/** Pixels from the end that still count as being there. */
const NEAR_END = 50

/** Keeps the end of a growing body in sight, unless the reader has scrolled away from it. */
export function useBodyEnd(follows: boolean) {
  const body = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLOListElement>(null)
  useEffect(() => {
    if (!follows || !content.current) return
    let end = 0
    // asked when it has grown: asking at every scroll event would lay out the page twice a frame
    const observer = new ResizeObserver(() => {
      if (!body.current) return
      const { scrollTop, scrollHeight, clientHeight } = body.current
      const newEnd = scrollHeight - clientHeight
      const wasAtEnd = scrollTop > Math.min(end, newEnd) - NEAR_END
      end = newEnd
      // what the reader has just unfolded stays in sight
      if (wasAtEnd && window.allowAutoScroll !== false) body.current.scrollTo({ top: newEnd })
    })
    observer.observe(content.current)
    return () => observer.disconnect()
  }, [follows])
  return { body, content }
}
