import { en } from './en'
import { zh } from './zh'

/** Texts that several rooms share: `localeConfig[persistedLocale].talkingTip` follows the interface language. */
export const localeConfig = { zh, en }
