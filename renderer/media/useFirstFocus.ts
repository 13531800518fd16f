import { type RefObject, useEffect } from 'react'

/** The dialog opens before its view is there, and would keep the focus to itself. */
export function useFirstFocus(close: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const view = close.current?.closest('section')
    if (!view?.contains(document.activeElement)) close.current?.focus({ preventScroll: true })
  }, [close])
}
