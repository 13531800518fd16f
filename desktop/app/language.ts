/*
 * Turns the first non-empty setting into a language tag: "de_DE.UTF-8" becomes "de-DE", while "C"
 * doesn't match and gives "en-US".
 */
import { commandLine } from './commandLine'

/** Such as "zh-CN", from --lang or the environment. */
export function systemLanguage(): string {
  const { LC_ALL, LC_MESSAGES, LANG } = process.env
  const named = commandLine.getSwitchValue('lang') || LC_ALL || LC_MESSAGES || LANG || ''
  const [, language, country] = /^([a-z]{2,3})(?:[-_]([A-Za-z]{2}))?\b/.exec(named) ?? []
  if (!language) return 'en-US'
  return country ? `${language}-${country.toUpperCase()}` : language
}
