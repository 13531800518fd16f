import { useState } from 'react'
import { askToDrop, useUnsaved } from '../unsaved'

/** An entry that isn't in the list yet. */
export const NEW = 'new'

/** Which entry of a list is being written. Before another one takes its place, the user is asked about its changes. */
export function useEdited<Entry extends object>(idOf: (entry: Entry) => string) {
  /** `edited`: as it was when the writing began. */
  const [{ edited, isChanged }, set] = useState<{ edited?: Entry | typeof NEW; isChanged: boolean }>({
    isChanged: false,
  })
  useUnsaved(isChanged)
  const nameOf = (one?: Entry | typeof NEW) => (typeof one === 'object' ? idOf(one) : one)
  const isEdited = (entry: Entry): boolean => idOf(entry) === nameOf(edited)
  return {
    isAdding: edited === NEW,
    isWriting: edited !== undefined,
    isEdited,
    /** What is being written stays in sight, even if the entry has gone elsewhere. */
    withEdited: (list: readonly Entry[]): readonly Entry[] =>
      typeof edited === 'object' && !list.some(isEdited) ? [edited, ...list] : list,
    setChanged: (changed: boolean) => set((now) => ({ ...now, isChanged: changed })),
    /** Without an entry the editor closes. `onOpen` is what else happens then. */
    open: (next?: Entry | typeof NEW, onOpen = (): void => {}): void => {
      const take = (): void => {
        set({ edited: next, isChanged: false })
        onOpen()
      }
      if (isChanged) askToDrop(take)
      else take()
    },
    /** It is saved. What is being written beside it stays. */
    finish: (saved: Entry | typeof NEW) =>
      set((now) => (nameOf(now.edited) === nameOf(saved) ? { isChanged: false } : now)),
  }
}
