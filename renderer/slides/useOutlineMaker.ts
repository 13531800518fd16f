import { useEffect } from 'react'
import type { OutlineMaker } from './OutlineMaker'

/** For the screen of an outline: the host asks before changes are lost with the page, and the maker ends with the screen. */
export function useOutlineMaker(maker: OutlineMaker | null | undefined): void {
  useEffect(() => {
    if (!maker) return
    const hold = (event: BeforeUnloadEvent): void => {
      if (maker.isChanged) event.preventDefault()
    }
    window.addEventListener('beforeunload', hold)
    return () => {
      window.removeEventListener('beforeunload', hold)
      maker.end()
    }
  }, [maker])
}
