import { useEffect } from 'react'

/** The host asks the user before it closes this page, if `isWanted` says so by then. Answers how to end that. */
export function holdPage(isWanted: () => boolean): () => void {
  const hold = (event: BeforeUnloadEvent): void => {
    if (isWanted()) event.preventDefault()
  }
  window.addEventListener('beforeunload', hold)
  return () => window.removeEventListener('beforeunload', hold)
}

const holds = new Set<() => boolean>()

/** Whether something is being written that would go with the open conversation. */
export const isWriting = (): boolean => [...holds].some((isWanted) => isWanted())

/** Holds the page, and the conversation in it: other windows may lead the desk to another one at any time. */
export function holdConversation(isWanted: () => boolean): () => void {
  const letGo = holdPage(isWanted)
  holds.add(isWanted)
  return () => {
    holds.delete(isWanted)
    letGo()
  }
}

/** Either of them while it is true. */
export function useHold(isWanted: boolean, hold = holdPage): void {
  useEffect(() => (isWanted ? hold(() => true) : undefined), [isWanted, hold])
}
