import { sortedLastIndexBy } from 'lodash-es'
import { useEffect, useState, type RefObject } from 'react'
import { InFoot } from './ViewerFoot'

const childrenOf = (element: Element | null | undefined): HTMLElement[] =>
  Array.from(element?.children ?? []) as HTMLElement[]

/** Which page the reader sees, counted from 1. */
function pageAt(place: HTMLElement, count: number): number {
  const { scrollTop, clientHeight, scrollHeight } = place
  if (scrollTop > 0 && scrollTop + clientHeight >= scrollHeight - 1) return count
  const line = scrollTop + clientHeight / 4
  // there may be hundreds, and each answer takes its time while the width changes
  const findIn = (parts: HTMLElement[]): number =>
    Math.max(0, sortedLastIndexBy<{ offsetTop: number }>(parts, { offsetTop: line }, 'offsetTop') - 1)
  const parts = childrenOf(place.firstElementChild)
  const index = findIn(parts)
  const part = parts[index]
  const first = Number(part?.dataset.firstPage)
  if (!part || !first) return index + 1
  const pages = childrenOf(part)
  if (pages.length > 0) return first + findIn(pages)
  const next = Number(parts[index + 1]?.dataset.firstPage ?? count + 1)
  return first + Math.floor(((line - part.offsetTop) / part.offsetHeight) * (next - first))
}

interface PagePositionProps {
  /** It scrolls, and its child holds the pages, or blocks of them that name their first page. */
  place: RefObject<HTMLElement | null>
  /** How many there are by now; 0 before any is drawn. */
  count: number
}

/** Below the file: where the reader is in it. */
export function PagePosition({ place, count }: PagePositionProps) {
  const [page, setPage] = useState(1)
  useEffect(() => {
    const scroller = place.current
    if (!scroller || count === 0) return
    const tell = (): void => setPage(pageAt(scroller, count))
    scroller.addEventListener('scroll', tell, { passive: true })
    // pages may turn out to be higher or lower than they were taken to be; it tells the first time at once
    const heights = new ResizeObserver(tell)
    heights.observe(scroller.firstElementChild ?? scroller)
    return () => {
      scroller.removeEventListener('scroll', tell)
      heights.disconnect()
    }
  }, [place, count])
  return <InFoot>{count > 0 && `第 ${page} 页，共 ${count} 页`}</InFoot>
}
