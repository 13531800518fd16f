import { useEffect } from 'react'
import { tell } from './host'

function handleKeyDown(event: KeyboardEvent): void {
  if (event.isComposing || !(event.ctrlKey || event.metaKey) || event.key.toLowerCase() !== 'k') return
  event.preventDefault()
  tell('workbench:search-history')
}

/** Ctrl+K or ⌘K anywhere in the page opens the history search. */
export function useSearchKey(): void {
  useEffect(() => {
    document.addEventListener('keydown', handleKeyDown)
    return () => document.removeEventListener('keydown', handleKeyDown)
  }, [])
}
