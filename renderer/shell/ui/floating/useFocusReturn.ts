import { useEffect, useState } from 'react'
import { isBehindDialog } from '../../utilities/isBehindDialog'

/**
 * For a dialog or a panel: when it closes, what had the focus before gets it back, unless the focus has gone elsewhere or
 * another dialog has opened.
 * @param isOpen for a component that stays when it closes
 */
export function useFocusReturn(isOpen = true): void {
  // remembered while it is drawn: what opens may take the focus at once
  const [opening, setOpening] = useState(() => ({ isOpen, before: document.activeElement }))
  if (opening.isOpen !== isOpen) setOpening({ isOpen, before: document.activeElement })
  const { before } = opening
  useEffect(() => {
    if (!isOpen) return
    return () => {
      const { activeElement } = document
      const isLost = activeElement === document.body || !activeElement?.checkVisibility()
      if (isLost && before instanceof HTMLElement && !isBehindDialog(before)) before.focus({ preventScroll: true })
    }
  }, [isOpen, before])
}
