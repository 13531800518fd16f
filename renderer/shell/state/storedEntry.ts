/**
 * What outlives the page: one entry of the local storage, a JSON object with a field for each `persistedAtom`. A page
 * begins with it, so it stands without atoms.
 */
export const ENTRY = 'recoil-persist'

export function readEntry(): Record<string, unknown> {
  try {
    const entry: unknown = JSON.parse(globalThis.localStorage?.getItem(ENTRY) ?? '{}')
    if (entry !== null && typeof entry === 'object' && !Array.isArray(entry)) return { ...entry }
    console.warn(`The stored entry "${ENTRY}" is no record and is ignored`)
  } catch (error) {
    console.warn(`The stored entry "${ENTRY}" can't be read and is ignored`, error)
  }
  return {}
}

/** As it was when the page loaded: other windows see a change when they load again. */
export const entryAtStart = readEntry()

/** As it is stored now: another window may have changed it. */
export const readPersistedLocale = (): string => {
  const { locale } = readEntry()
  return typeof locale === 'string' && locale ? locale : 'zh'
}
