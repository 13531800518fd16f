import { useEffect, useState } from 'react'

/** For a dialog that is gone as soon as it closes: what had the focus before gets it back. */
export function useFocusReturn(): void {
  const [before] = useState(() => document.activeElement)
  useEffect(
    () => () => {
      const isLost = document.activeElement === document.body || !document.activeElement
      if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true })
    },
    [before],
  )
}
