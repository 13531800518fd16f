import { useEffect, useRef, useState, type RefObject } from 'react'
import { watchSight } from '../../shell/utilities/watchSight'

/** Milliseconds until a change counts: what only flies by isn't drawn, what the reader may return to is kept. */
const BEFORE_DRAWING = 50
const BEFORE_LEAVING = 20_000
const FAR = '2000px'

/**
 * Whether an element is on the screen or about to come. While it isn't, it must have `content-visibility: auto`: the
 * browser then reports its coming. Nearer elements do without, since it would hide from the browser which of their own
 * parts are about to come.
 * @param atStart true for what is seen first
 */
export function useNearScreen(atStart: boolean): [RefObject<HTMLDivElement | null>, boolean] {
  const ref = useRef<HTMLDivElement>(null)
  const [near, setNear] = useState(atStart)

  useEffect(() => {
    const element = ref.current
    if (!element) return
    let timer: ReturnType<typeof setTimeout> | undefined
    const expect = (change: boolean): void => {
      clearTimeout(timer)
      if (change) timer = setTimeout(() => setNear(!near), near ? BEFORE_LEAVING : BEFORE_DRAWING)
    }
    const end = near ? onLeaving(element, expect) : onComing(element, expect)
    return () => {
      clearTimeout(timer)
      end()
    }
  }, [near])
  return [ref, near]
}

type Report = (isTrue: boolean) => void

function onComing(element: HTMLElement, report: Report): () => void {
  const handleChange = (event: Event): void => report(!(event as ContentVisibilityAutoStateChangeEvent).skipped)
  element.addEventListener('contentvisibilityautostatechange', handleChange)
  return () => element.removeEventListener('contentvisibilityautostatechange', handleChange)
}

const onLeaving = (element: HTMLElement, report: Report): (() => void) =>
  watchSight(
    element,
    // a hidden page has no size, and shall be as it was when it returns
    ({ isIntersecting, boundingClientRect }) => report(!isIntersecting && boundingClientRect.height > 0),
    { scrollMargin: FAR },
  )
