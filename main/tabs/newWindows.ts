import type { WebContents } from 'electron'
import { isOnRoute } from '../../shared/pageProgram'
import { addressOf, isRendererAddress, isRendererPage } from '../pages'
import { openLinkByPolicy } from '../preferences/openLinkByPolicy'
import type { BrowserManager } from './BrowserManager'
import { logSecurityEvent, validateBrowserTabUrl } from '../network/UrlSecurity'

/** What a page wants to open in a new window becomes a tab, or goes to the system's browser. */
export function openWindowAsTab(manager: BrowserManager, page: WebContents, address: string): void {
  const isOwnPage = isRendererPage(page)
  const openTab = (checked: string): void => void manager.openActiveTab(checked)
  if (isOwnPage && isOnRoute(addressOf(page), 'desk') && /^https?:/i.test(address)) {
    openLinkByPolicy(address, openTab)
    return
  }
  if (isOwnPage && isRendererAddress(address)) {
    openTab(address)
    return
  }
  const result = validateBrowserTabUrl(address, false)
  if (result.isValid) openTab(result.sanitizedUrl)
  else logSecurityEvent({ details: result.error, source: 'new-window', url: address })
}
