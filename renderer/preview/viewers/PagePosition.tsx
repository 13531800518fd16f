import { useEffect, useState, type RefObject } from 'react'
import { InFoot } from './ViewerFoot'

/** Which page the reader sees, counted from 1. */
function pageAt(place: HTMLElement, pages: readonly HTMLElement[]): number {
  const { scrollTop, clientHeight, scrollHeight } = place
  if (scrollTop > 0 && scrollTop + clientHeight >= scrollHeight - 1) return pages.length
  return Math.max(1, pages.findLastIndex(({ offsetTop }) => offsetTop <= scrollTop + clientHeight / 4) + 1)
}

interface PagePositionProps {
  /** It scrolls, and its positioned child holds the pages. */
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
    const tell = (): void => {
      const list = scroller.firstElementChild
      setPage(pageAt(scroller, list ? (Array.from(list.children) as HTMLElement[]) : []))
    }
    tell()
    scroller.addEventListener('scroll', tell, { passive: true })
    return () => scroller.removeEventListener('scroll', tell)
  }, [place, count])
  return <InFoot>{count > 0 && `第 ${page} 页，共 ${count} 页`}</InFoot>
}
