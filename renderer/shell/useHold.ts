import { useEffect } from 'react'

/** The host asks the user before it closes this page, if `isWanted` says so by then. Answers how to end that. */
export function holdPage(isWanted: () => boolean): () => void {
  const hold = (event: BeforeUnloadEvent): void => {
    if (isWanted()) event.preventDefault()
  }
  window.addEventListener('beforeunload', hold)
  return () => window.removeEventListener('beforeunload', hold)
}

/** The same while it is true. */
export function useHold(isWanted: boolean): void {
  useEffect(() => (isWanted ? holdPage(() => true) : undefined), [isWanted])
}
