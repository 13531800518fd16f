import { useEffect, useEffectEvent } from 'react'

/** Calls back when the user returns to the window: the same settings may have been changed elsewhere. */
export function useWindowFocus(callback: () => void): void {
  const handleFocus = useEffectEvent(callback)
  useEffect(() => {
    const handle = (): void => handleFocus()
    window.addEventListener('focus', handle)
    return () => window.removeEventListener('focus', handle)
  }, [])
}
