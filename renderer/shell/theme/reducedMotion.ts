import { useSyncExternalStore } from 'react'

const preference = matchMedia('(prefers-reduced-motion: reduce)')

function subscribe(listener: () => void): () => void {
  preference.addEventListener('change', listener)
  return () => preference.removeEventListener('change', listener)
}

/** Whether the user wants the system to keep still. */
export const useReducedMotion = (): boolean => useSyncExternalStore(subscribe, () => preference.matches)
