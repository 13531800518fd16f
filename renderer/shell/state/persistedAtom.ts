/**
 * Atoms that outlive the page. All of them share one entry of the local storage, a JSON object with a field an atom.
 * It is read once, when the page loads: other windows see a change when they load again.
 */
import { atom, type SetStateAction } from 'jotai'
import { RESET } from 'jotai/utils'

const ENTRY = 'recoil-persist'

function readEntry(): Record<string, unknown> {
  try {
    const entry: unknown = JSON.parse(globalThis.localStorage?.getItem(ENTRY) ?? '{}')
    if (entry !== null && typeof entry === 'object' && !Array.isArray(entry)) return { ...entry }
    console.warn(`The stored entry "${ENTRY}" is no record and is ignored`)
  } catch (error) {
    console.warn(`The stored entry "${ENTRY}" can't be read and is ignored`, error)
  }
  return {}
}

const atStart = readEntry()

/** For modules that need a value before there are atoms. */
export const storedValue = (key: string): unknown => atStart[key]

/** A global atom whose value is kept under `key`. Set it to RESET to forget the stored value. */
export function persistedAtom<T>(key: string, initial: T) {
  const base = atom<T>(key in atStart ? (atStart[key] as T) : initial)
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

/** As it is stored now: another window may have changed it. */
export const readPersistedLocale = (): string => {
  const { locale } = readEntry()
  return typeof locale === 'string' && locale ? locale : 'zh'
}
