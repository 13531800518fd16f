import { useLayoutEffect, useState, useSyncExternalStore, type RefObject } from 'react'

/** The element's width in CSS pixels, 0 while it isn't displayed. */
export function useElementWidth(element: RefObject<HTMLElement | null>): number {
  const [width, setWidth] = useState(0)
  useLayoutEffect(() => {
    const target = element.current
    if (!target) return
    const measure = (): void => setWidth(target.getBoundingClientRect().width)
    measure()
    const observer = new ResizeObserver(measure)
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
