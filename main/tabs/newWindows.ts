import type { HandlerDetails, LoadURLOptions, WebContents } from 'electron'
import { isOnRoute } from '../../shared/pageProgram'
import { type Asker, isBlank, rememberOpener, whoAsks } from '../network/askers'
import { offerToOtherProgram } from '../network/otherPrograms'
import { questionOf } from '../network/permissions'
import { passPress, PRESS_LASTS, takePress } from '../network/presses'
import { isOtherProgram, logSecurityEvent, validateBrowserTabUrl } from '../network/UrlSecurity'
import { addressOf, isRendererAddress } from '../pages'
import { openLinkByPolicy } from '../preferences/openLinkByPolicy'
import type { BrowserManager } from './BrowserManager'

/** So long after the end of a load its redirect to another program may still be reported. */
const SETTLING = 200

/** What a page wants to open in a new window becomes a tab, or goes to the system's browser. */
export function openWindowAsTab(manager: BrowserManager, page: WebContents, details: HandlerDetails): void {
  const address = details.url
  const asker = whoAsks(page)
  const { isInOwnPage } = asker
  const openTab = (checked: string): void => void manager.openActiveTab(checked)
  if (isOtherProgram(address)) {
    void offerToOtherProgram(asker, address) // which takes the press
    return
  }
  // a frame in an own page may show anybody's page
  if (isInOwnPage && !asker.isTrusted && !takePress(page, PRESS_LASTS)) return
  if (isInOwnPage && isOnRoute(addressOf(page), 'desk') && /^https?:/i.test(address)) {
    openLinkByPolicy(address, openTab)
    return
  }
  if (isInOwnPage && isRendererAddress(address)) {
    openTab(address)
    return
  }
  const result = isOwnDocument(page, address)
    ? { isValid: true as const, sanitizedUrl: address }
    : validateBrowserTabUrl(address, false)
  if (!result.isValid) logSecurityEvent({ details: result.error, source: 'new-window', url: address })
  else if (isInOwnPage || takePress(page, PRESS_LASTS)) void openFrom(manager, asker, result.sanitizedUrl, details)
}

/** A site may have made a document itself, such as an invoice. */
const isOwnDocument = (page: WebContents, address: string): boolean =>
  /^blob:https?:/.test(address) && new URL(address).origin === new URL(addressOf(page)).origin

async function openFrom(
  manager: BrowserManager,
  opener: Asker,
  address: string,
  details: HandlerDetails,
): Promise<void> {
  const id = await manager.openActiveTab(address, undefined, loadOptionsOf(details))
  const page = manager.getTabById(id)?.page
  if (!page) return
  rememberOpener(page, opener)
  passPress(page) // the press that opened it may lead on to another program
  page.once('did-stop-loading', () => setTimeout(() => void closeIfEmpty(manager, id, page), SETTLING))
}

/** Where a download or another program has taken the place of the page. */
async function closeIfEmpty(manager: BrowserManager, tabId: number, page: WebContents): Promise<void> {
  await questionOf(page)
  if (!page.isDestroyed() && isBlank(addressOf(page))) manager.closeTab(tabId)
}

/** A form's fields and the true referrer go along. */
function loadOptionsOf({ referrer, postBody }: HandlerDetails): LoadURLOptions {
  if (!postBody) return { httpReferrer: referrer }
  const { contentType, boundary, data } = postBody
  const type = boundary ? `${contentType}; boundary=${boundary}` : contentType
  return { httpReferrer: referrer, postData: data, extraHeaders: `Content-Type: ${type}` }
}
