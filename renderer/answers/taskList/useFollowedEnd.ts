/*
 * Scrolls a list's end into view when its content changes, provided the reader was near the bottom
 * before. One effect records the position at each scroll, the other reads that record after new
 * content is drawn. Measuring only then would be too late, since the growth itself moves the end
 * away.
 */
import { type RefObject, useEffect, useRef } from 'react'
import { isNearBottom } from '../viewport/useFollowing'

/** What scrolls around an element. */
export function findScrollContainer(element: Element): Element | null {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    if (/auto|scroll|overlay/.test(getComputedStyle(parent).overflowY)) return parent
  }
  return document.scrollingElement
}

/** Keeps the end of a growing list in sight, until the reader scrolls up. */
export function useFollowedEnd(end: RefObject<Element | null>, follows: boolean, ...content: unknown[]): void {
  const isAtEnd = useRef(true)
  const hasEnd = content.length > 0

  useEffect(() => {
    const container = follows && end.current && findScrollContainer(end.current)
    if (!container) return
    // Scroll events of the page itself fire on the document, not on its scrolling element.
    const source = container === document.scrollingElement ? document : container
    const remember = (): void => {
      isAtEnd.current = isNearBottom(container)
    }
    remember()
    source.addEventListener('scroll', remember, { passive: true })
    return () => source.removeEventListener('scroll', remember)
  }, [end, follows, hasEnd])

  useEffect(() => {
    if (follows && isAtEnd.current && window.allowAutoScroll !== false)
      end.current?.scrollIntoView({ behavior: 'smooth', block: 'end' })
    // eslint-disable-next-line react/exhaustive-deps -- whatever the list shows
  }, [end, follows, ...content])
}
