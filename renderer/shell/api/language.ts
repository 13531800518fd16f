import { getDefaultStore } from 'jotai'
import { locale } from '../atoms/account'

/** The interface language as stored when the page loaded; nothing changes it while the page lives. */
export const language = getDefaultStore().get(locale)
