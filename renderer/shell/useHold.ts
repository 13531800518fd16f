import { useEffect } from 'react'

/** While it is true, the host asks the user before it closes this page. */
export function useHold(isWanted: boolean): void {
  useEffect(() => {
    if (!isWanted) return
    const hold = (event: BeforeUnloadEvent): void => event.preventDefault()
    window.addEventListener('beforeunload', hold)
    return () => window.removeEventListener('beforeunload', hold)
  }, [isWanted])
}
