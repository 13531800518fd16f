import { atom, type SetStateAction } from 'jotai'
import { RESET } from 'jotai/utils'
import { ENTRY, entryAtStart, readEntry } from './storedEntry'

/** A global atom whose value outlives the page, kept under `key`. Set it to RESET to forget the stored value. */
export function persistedAtom<T>(key: string, initial: T) {
  const base = atom<T>(key in entryAtStart ? (entryAtStart[key] as T) : initial)
  return atom(
    (get) => get(base),
    (get, set, update: SetStateAction<T> | typeof RESET) => {
      const value = typeof update === 'function' ? (update as (old: T) => T)(get(base)) : update
      set(base, value === RESET ? initial : value)

      const entry = { ...readEntry(), [key]: value } // read again: other windows write their fields too
      if (value === RESET) delete entry[key]
      try {
        localStorage.setItem(ENTRY, JSON.stringify(entry))
      } catch (error) {
        console.warn(`"${key}" could not be stored`, error)
      }
    },
  )
}
