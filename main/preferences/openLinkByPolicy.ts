import { shell } from 'electron'
import { configuration } from '../configuration'
import { logSecurityEvent } from '../network/UrlSecurity'
import { getDesktopPreferences } from './desktopPreferences'
import { chooseLinkTarget } from './preferenceRules'

const [mainHost, , preReleaseHost, developmentHost] = configuration.pages.webHosts

/**
 * Opens a link from an answer as the user prefers; `openTab` opens an address in a new, active tab. Answers false for
 * what must not open at all.
 */
export function openLinkByPolicy(text: string, openTab: (address: string) => void): boolean {
  const { linkOpenMode } = getDesktopPreferences()
  const target = chooseLinkTarget(text, linkOpenMode, [mainHost, preReleaseHost, developmentHost])
  if (!target) {
    logSecurityEvent({ details: '不允许的链接', source: 'open-link', url: text })
    return false
  }
  if (target.inTab) openTab(target.address)
  else shell.openExternal(target.address).catch(() => {}) // the system tells the user itself
  return true
}
