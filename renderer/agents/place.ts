/** Where the user is in the market. It outlives the screen: who comes back from an agent is there again. */
import { atom } from 'jotai'
import { type RefObject, useEffect, useLayoutEffect } from 'react'

export interface View {
  isMine: boolean
  mine: 'favorites' | 'own'
  isFeatured: boolean
  /** What was searched for. */
  sought: string
}

export const FIRST_VIEW: View = { isMine: false, mine: 'favorites', isFeatured: true, sought: '' }
export const viewAtom = atom(FIRST_VIEW)

/** How far it was scrolled, and the button that had the focus. */
let left = { top: 0, button: -1 }

const buttonsOf = (page: HTMLElement): HTMLElement[] => [...page.querySelectorAll<HTMLElement>('button')]

/** Scrolls to where the user left, as lists grow long enough again, and gives the focus back. */
export function useReturn(page: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = page.current!
    return () =>
      void (left = { top: element.scrollTop, button: buttonsOf(element).indexOf(document.activeElement as never) })
  }, [page])

  useEffect(() => {
    const element = page.current!
    const { top, button } = left
    if (button < 0) return
    const end = new AbortController()
    const grown = new ResizeObserver(() => {
      element.scrollTop = top
      const target = buttonsOf(element)[button]
      // heights are estimated for what isn't in sight
      if (!target || element.scrollTop < top - element.clientHeight) return
      target.focus()
      end.abort()
    })
    end.signal.addEventListener('abort', () => grown.disconnect())
    // whoever scrolls on has other wishes
    for (const type of ['wheel', 'pointerdown', 'keydown']) {
      element.addEventListener(type, () => end.abort(), { signal: end.signal })
    }
    grown.observe(element.firstElementChild!)
    return () => end.abort()
  }, [page])
}
