import { useState } from 'react'
import { askToDrop, useUnsaved } from '../unsaved'

/** Which entry of a list is being written. Before another one takes its place, the user is asked about its changes. */
export function useEdited() {
  const [{ id, isChanged }, set] = useState<{ id?: string; isChanged: boolean }>({ isChanged: false })
  useUnsaved(isChanged)
  return {
    edited: id,
    setChanged: (changed: boolean) => set((now) => ({ ...now, isChanged: changed })),
    /** Without an id the editor closes. `onOpen` is what else happens then. */
    open: (next?: string, onOpen = (): void => {}): void => {
      const take = (): void => {
        set({ id: next, isChanged: false })
        onOpen()
      }
      if (isChanged) askToDrop(take)
      else take()
    },
    /** It is saved. */
    finish: (saved = id) => set((now) => (now.id === saved ? { isChanged: false } : now)),
  }
}
