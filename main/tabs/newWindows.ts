import type { HandlerDetails, WebContents, WindowOpenHandlerResponse } from 'electron'
import { isOnRoute } from '../../shared/pageProgram'
import { type Asker, isBlank, rememberOpener, whoAsks } from '../network/askers'
import { offerToOtherProgram } from '../network/otherPrograms'
import { questionOf } from '../network/permissions'
import { passPress, takePressForWindow } from '../network/presses'
import { isOtherProgram, logSecurityEvent, validateBrowserTabUrl } from '../network/UrlSecurity'
import { addressOf, extractHashFromUrl, isRendererAddress } from '../pages'
import { openLinkByPolicy } from '../preferences/openLinkByPolicy'
import { viewPreferences } from '../windows/createView'
import type { BrowserManager } from './BrowserManager'
import { isFoldableDeskUrl, isInternalHashRoute } from './routes'
import { titleOf } from './siteTitle'

/** So long after the end of a load its redirect to another program may still be reported. */
const SETTLING = 200

/** What the shell is told when it has nothing to open: the host has opened it, or nobody does. */
const NOTHING: WindowOpenHandlerResponse = { action: 'deny' }

/**
 * What a page wants to open in a new window becomes a tab, or goes to the system's browser. The host opens what own pages
 * want. It never asks another site for something that a site wants: the answer would be meant for the user.
 */
export function openWindowAsTab(
  manager: BrowserManager,
  page: WebContents,
  details: HandlerDetails,
): WindowOpenHandlerResponse {
  const { url: address, referrer: httpReferrer } = details
  const asker = whoAsks(page)
  const { isInOwnPage } = asker
  const openTab = (checked: string): void => void openWanted(manager, checked)
  if (isOtherProgram(address)) {
    void offerToOtherProgram(asker, address) // which takes the press
    return NOTHING
  }
  // a frame in an own page may show anybody's page
  if (isInOwnPage && !asker.isTrusted && !takePressForWindow(page, address)) return NOTHING
  if (isInOwnPage && isOnRoute(addressOf(page), 'desk') && /^https?:/i.test(address)) {
    openLinkByPolicy(address, openTab)
    return NOTHING
  }
  if (isInOwnPage && isRendererAddress(address)) {
    // pressed with the wheel, a link to a place in a previewed file names no page
    if (isInternalHashRoute(extractHashFromUrl(address))) openTab(address)
    return NOTHING
  }
  const isEmpty = isBlank(address) && !isInOwnPage
  const result =
    isEmpty || isOwnDocument(asker, address)
      ? { isValid: true as const, sanitizedUrl: address }
      : validateBrowserTabUrl(address, false)
  if (!result.isValid) {
    logSecurityEvent({ details: result.error, source: 'new-window', url: address })
    return NOTHING
  }
  if (!isInOwnPage && !takePressForWindow(page, address)) return NOTHING
  if (isFoldableDeskUrl(address)) {
    openTab(address)
    return NOTHING
  }
  const open = (madeByShell?: WebContents): WebContents => {
    const { id, page: opened } = manager.openWindow(result.sanitizedUrl, madeByShell, { httpReferrer })
    rememberOpener(opened, asker)
    passPress(opened) // the press that opened it may lead on to another program
    // the site writes something into an empty one, or leads it on
    if (isEmpty) manager.batchUpdateTabInfo(id, { title: titleOf(opened) })
    else closeIfEmpty(opened)
    return opened
  }
  if (isInOwnPage) {
    open()
    return NOTHING
  }
  return {
    action: 'allow',
    outlivesOpener: true,
    overrideBrowserWindowOptions: { webPreferences: viewPreferences() },
    // there is no page for a link that was pressed together with a key, or with the wheel
    createWindow: (options) => open((options as { webContents?: WebContents }).webContents),
  }
}

/**
 * Opens an address that the user has pressed or typed in an own page, or that another program has passed on. It may lead
 * on to another program at once; its tab closes again when no page comes.
 */
export async function openWanted(manager: BrowserManager, address: string): Promise<number> {
  const id = await manager.openActiveTab(address)
  const tab = manager.getTabById(id)
  if (tab && !isRendererAddress(tab.url)) {
    rememberOpener(tab.page, whoAsks(tab.page, { address, isMainFrame: true }))
    passPress(tab.page)
    closeIfEmpty(tab.page)
  }
  return id
}

/** A site may have made a document itself, such as an invoice. */
const isOwnDocument = ({ site }: Asker, address: string): boolean =>
  /^blob:https?:/.test(address) && new URL(address).origin === site

/** Once it has loaded: a download or another program may have taken the place of the page. */
function closeIfEmpty(page: WebContents): void {
  const look = async (): Promise<void> => {
    await questionOf(page)
    if (page.isDestroyed() || !isBlank(addressOf(page))) return
    // what has ended was the blank document with which a window begins
    if (page.isLoading()) closeIfEmpty(page)
    else page.close() // unlike `closeTab`, this brings a desk after the last one
  }
  page.once('did-stop-loading', () => {
    // a site may lead a window that has had its page to an empty one
    if (isBlank(addressOf(page))) setTimeout(() => void look(), SETTLING)
  })
}
