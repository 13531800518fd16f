import { entryAtStart } from '../state/storedEntry'

/** The interface language that the page loaded with; nothing changes it while the page lives. */
export const persistedLocale: 'zh' | 'en' = entryAtStart.locale === 'en' ? 'en' : 'zh'
