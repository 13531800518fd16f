import { type RefObject, useEffect } from 'react'

/** The dialog opens before its view is there, and would keep the focus to itself. */
export function useFirstFocus(view: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    if (!view.current?.contains(document.activeElement)) view.current?.focus({ preventScroll: true })
  }, [view])
}
