import { useState, type RefCallback } from 'react'

/** Milliseconds until a change counts: what only flies by isn't drawn, what the reader may return to is kept. */
const BEFORE_DRAWING = 60
const BEFORE_LEAVING = 20_000

/**
 * Whether an element with `content-visibility: auto` is on the screen or about to come.
 * @param atStart true for what is seen first
 */
export function useNearScreen(atStart: boolean): [RefCallback<HTMLElement>, boolean] {
  const [near, setNear] = useState(atStart)
  const [observe] = useState((): RefCallback<HTMLElement> => (element) => {
    if (!element) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const handleChange = (event: Event): void => {
      if (event.target !== element) return // answers skip their own hidden parts
      clearTimeout(timer)
      const isNear = !(event as ContentVisibilityAutoStateChangeEvent).skipped
      timer = setTimeout(() => setNear(isNear), isNear ? BEFORE_DRAWING : BEFORE_LEAVING)
    }
    element.addEventListener('contentvisibilityautostatechange', handleChange)
    return () => {
      clearTimeout(timer)
      element.removeEventListener('contentvisibilityautostatechange', handleChange)
    }
  })
  return [observe, near]
}
