import { storedValue } from '../state/persistedAtom'

/** The interface language that the page loaded with; nothing changes it while the page lives. */
export const persistedLocale: 'zh' | 'en' = storedValue('locale') === 'en' ? 'en' : 'zh'
