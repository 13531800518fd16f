import { useEffect, useRef } from 'react'

/** Pixels from the end that still count as being there. */
const NEAR_END = 50

/** Keeps the end of a growing body in sight, unless the reader has scrolled away from it. */
export function useBodyEnd(follows: boolean) {
  const body = useRef<HTMLDivElement>(null)
  const content = useRef<HTMLOListElement>(null)
  const isAtEnd = useRef(true)
  useEffect(() => {
    if (!follows || !content.current) return
    const observer = new ResizeObserver(() => {
      // what the reader has just unfolded stays in sight
      if (isAtEnd.current && window.allowAutoScroll !== false)
        body.current?.scrollTo({ top: body.current.scrollHeight })
    })
    observer.observe(content.current)
    return () => observer.disconnect()
  }, [follows])

  const handleScroll = (): void => {
    if (!body.current) return
    const { scrollHeight, scrollTop, clientHeight } = body.current
    isAtEnd.current = scrollHeight - scrollTop - clientHeight < NEAR_END
  }
  return { body, content, handleScroll }
}
