import { useEffect, useState, useSyncExternalStore, type RefObject } from 'react'

/** The element's width in CSS pixels, 0 while it isn't displayed. */
export function useElementWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0)
  useEffect(() => {
    const target = element.current
    if (!target) return
    // measuring here would lay out everything twice and draw it again before anything shows; the observer tells at once
    const observer = new ResizeObserver(() => setWidth(target.getBoundingClientRect().width))
    observer.observe(target)
    return () => observer.disconnect()
  }, [element])
  return width
}

function onResize(changed: () => void): () => void {
  window.addEventListener('resize', changed)
  return () => window.removeEventListener('resize', changed)
}
export const useWindowWidth = (): number => useSyncExternalStore(onResize, () => window.innerWidth)

/** For what tells the host a width: it scales that by the page's zoom. */
export const useZoom = (): number => useSyncExternalStore(onResize, () => devicePixelRatio)
