import { useEffect } from 'react'
import { holdPage } from '../shell/useHold'
import type { OutlineMaker } from './OutlineMaker'

/** For the screen of an outline: the host asks before changes are lost with the page, and the maker ends with the screen. */
export function useOutlineMaker(maker: OutlineMaker | null | undefined, hold = holdPage): void {
  useEffect(() => {
    if (!maker) return
    const letGo = hold(() => maker.isChanged)
    return () => {
      letGo()
      maker.end()
    }
  }, [maker, hold])
}
