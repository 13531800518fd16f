/** Keeps a tab's record, the title bar and the layout in step with what the tab's page does. */
import type { WebContents, WebContentsView, WebFrameMain } from 'electron'
import { isOnHost } from '../../shared/config/hosts'
import { getWindowColours } from '../appearance/colours'
import { configuration } from '../configuration'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { addressOf, extractHashFromUrl, isRendererAddress, isRendererPage, ownRouteOf } from '../pages'
import { installContextMenu } from '../windows/contextMenu'
import { recordInternalRoute } from './agentChatOrigin'
import type { BrowserManager } from './BrowserManager'
import { type BrowserTab, isDesk } from './BrowserTab'
import { endMove, handleLoadStopped, handlePageLeft } from './deskRequests'
import { ABORTED, isNetworkError, type LoadFailure, showLoadError } from './loadErrors/loadErrors'
import { handleHang, offerReload } from './hangingPages'
import { showRoute } from './navigation'
import { notifyNavigationStateChanged, updateTabNavigationHistory } from './navigationState'
import { openWindowAsTab } from './newWindows'
import { followDeskLink } from './openRequests'
import { followPageKeys } from './pageControls'
import { getDefaultFaviconByHash, getHashTitle, isDeskAddress, localDeskQuery } from './routes'
import { LONGEST_TITLE, titleOf } from './siteTitle'
import { isFlood } from '../network/measure'
import { PRESS_LASTS, takePress } from '../network/presses'
import { isSentForm } from '../network/sentForms'
import { logSecurityEvent, mayFollow } from '../network/UrlSecurity'

/** A site sent the tab to a file, or to a page made up in the address. */
const UNSAFE_REDIRECT = -311
const FAVICON_TIMEOUT = 5_000
/** Characters; an address may hold the picture itself. */
const LONGEST_ICON = 100_000

const REFUSED_BY_BROWSER = /^Not allowed to (?:load local resource|navigate top frame to data URL): (.+)/

const FOLLOWED_EVENTS = [
  'will-navigate',
  'will-redirect',
  'did-navigate',
  'did-navigate-in-page',
  'did-stop-loading',
  'did-finish-load',
  'did-fail-load',
  'page-title-updated',
  'page-favicon-updated',
  'render-process-gone',
  'unresponsive',
  'console-message',
  'context-menu',
  'before-input-event',
] as const

export function stopFollowingPage(page: WebContents): void {
  for (const name of FOLLOWED_EVENTS) page.removeAllListeners(name)
}

export function followPage(manager: BrowserManager, tab: BrowserTab): void {
  const page = tab.page
  paintBackground(tab.view, tab.url)

  page.on('will-navigate', (event) => {
    if (isOpenersWish(page, event.initiator) || !mayFollow(page, event.url) || foldIntoDesk(manager, tab, event.url))
      event.preventDefault()
  })
  page.on('will-redirect', (event) => {
    if (!event.isMainFrame) return
    if (!mayFollow(page, event.url) || foldIntoDesk(manager, tab, event.url)) event.preventDefault()
  })
  page.on('did-navigate', (_event, address) => {
    endMove(tab, address)
    handlePageLeft(tab, address)
    if (!foldIntoDesk(manager, tab, address)) recordNavigation(manager, tab, address)
  })
  page.on('did-navigate-in-page', (_event, address, isMainFrame) => {
    if (!isMainFrame) return
    endMove(tab, address)
    if (foldIntoDesk(manager, tab, address)) return
    if (isRendererAddress(address)) recordRouteChange(manager, tab, address)
    else manager.batchUpdateTabInfo(tab.id, { url: address })
    if (tab.id === manager.getActiveTabId()) manager.emit('moved')
  })
  page.on('did-stop-loading', () => handleLoadStopped(tab))
  page.on('did-finish-load', () => {
    startFaviconTimer(manager, tab)
    const address = addressOf(page) // none when the page is just being closed
    if (!address || tab.failure || isRendererAddress(address)) return
    manager.batchUpdateTabInfo(tab.id, { title: titleOf(page) })
  })
  page.on('did-fail-load', (_event, code, description, address, isMainFrame) => {
    if (isMainFrame && code !== ABORTED) handleLoadFailure(manager, tab, { code, description, address })
  })
  page.on('page-title-updated', (_event, title) => {
    // own pages are named by their route or by the conversation that they show
    if (/^(blob:)?https?:/.test(tab.url) && !tab.failure)
      manager.batchUpdateTabInfo(tab.id, { title: title.slice(0, LONGEST_TITLE) })
  })
  page.on('page-favicon-updated', (_event, [favicon]) => {
    if (!favicon || isFlood(page) || favicon.length > LONGEST_ICON || tab.failure) return
    // an own page that shows it asks with the user's identity there
    if (isOnHost(favicon, configuration.serviceHosts) && !isOnHost(tab.url, configuration.serviceHosts)) return
    manager.batchUpdateTabInfo(tab.id, { favicon })
  })

  // the browser refuses some addresses itself and says so only here; a site can write the same
  page.on('console-message', ({ level, message }) => {
    const [, address] = (level === 'error' && REFUSED_BY_BROWSER.exec(message)) || []
    if (address && !isFlood(page)) mayFollow(page, address)
  })

  // pages of ours are loaded again by `createView`
  page.on('render-process-gone', (_event, { reason }) => {
    logger.error(`Tab ${tab.id} lost its page process: ${reason}`)
    handlePageLeft(tab, tab.url)
    if (!isRendererAddress(tab.url) && manager.tabs.includes(tab)) void offerReload(manager, tab)
  })
  page.on('unresponsive', () => void handleHang(manager, tab))
  page.on('before-input-event', (_event, { type }) => {
    if (type === 'keyDown') tab.keyAt = performance.now()
  })

  page.setWindowOpenHandler((details) => openWindowAsTab(manager, page, details))
  installContextMenu(page, true)
  followPageKeys(manager, page)
}

/** A site can lead the window that it has opened elsewhere, also when the user has opened the desk there meanwhile. */
const isOpenersWish = (page: WebContents, initiator?: WebFrameMain | null): boolean =>
  Boolean(initiator) && isRendererPage(page) && (initiator!.isDestroyed() || initiator!.top !== page.mainFrame)

/** Own pages begin in the colour of the theme; sites without a colour of their own count on white. */
function paintBackground(view: WebContentsView, address: string): void {
  view.setBackgroundColor(isRendererAddress(address) ? getWindowColours().background : '#ffffff')
}

/**
 * Shows the local desk in place of the service's own; answers whether it did. A desk that is there already comes forward
 * only after a press in this page, which stays as it is.
 */
function foldIntoDesk(manager: BrowserManager, tab: BrowserTab, address: string): boolean {
  const query = localDeskQuery(address)
  if (query === null) return false
  const home = manager.getHomeTab()
  const isElsewhere = home !== undefined && home !== tab && isDesk(home)
  if (isElsewhere && !takePress(tab.page, PRESS_LASTS)) return false
  logger.info(`Tab ${tab.id} shows the local desk in place of ${address}`)
  if (isElsewhere) void followDeskLink(manager, query)
  else showRoute(tab, 'desk', query)
  return true
}

function recordNavigation(manager: BrowserManager, tab: BrowserTab, address: string): void {
  const route = ownRouteOf(address)
  tab.favicon = ''
  manager.batchUpdateTabInfo(tab.id, { url: address, title: getHashTitle(route ?? '') })
  if (tab.failure) {
    tab.failure = undefined
    manager.updateTabsOptimized()
  }
  recordInternalRoute(tab, address)
  updateTabNavigationHistory(tab, address)
  paintBackground(tab.view, address)
  const titleBar = manager.mainWindow.webContents
  const isActive = tab.id === manager.getActiveTabId()
  safeSendToWebContents(titleBar, 'tab:url-updated', { id: tab.id, url: address })
  if (isActive) safeSendToWebContents(titleBar, 'tab:address', address)
  // the page's own history settles a moment after the event
  setTimeout(() => notifyNavigationStateChanged(manager, tab.id), 100)
  if (isActive) manager.emit('moved')
}

/** The page program moved to another of its routes without a new document. */
function recordRouteChange(manager: BrowserManager, tab: BrowserTab, address: string): void {
  const route = extractHashFromUrl(address)
  if (!isDeskAddress(address)) handlePageLeft(tab, address)
  // within a route the tab keeps the name of its conversation
  const isNewRoute = extractHashFromUrl(tab.url) !== route
  manager.batchUpdateTabInfo(tab.id, {
    url: address,
    ...(isNewRoute && { title: getHashTitle(route), favicon: getDefaultFaviconByHash(route) }),
  })
  recordInternalRoute(tab, address)
  // the new route's page may have announced itself before this event
  handleLoadStopped(tab)
}

function handleLoadFailure(manager: BrowserManager, tab: BrowserTab, failure: LoadFailure): void {
  const { code, description, address } = failure
  logger.info(`Tab ${tab.id} failed to load: ${description} (${code}) for URL: ${address}`)
  handlePageLeft(tab, address)
  manager.batchUpdateTabInfo(tab.id, { url: address })
  if (code === UNSAFE_REDIRECT) logSecurityEvent({ details: description, source: 'navigation', url: address })
  tab.failure = isSentForm(tab.page, address) ? 'form' : isNetworkError(code) ? 'connection' : 'site'
  if (tab.failure !== 'connection')
    // the way back is offered, too
    void showLoadError(manager, tab, failure).then(() => notifyNavigationStateChanged(manager, tab.id))
  manager.emit('loadFailed', tab, code)
  manager.updateTabsOptimized()
}

/** Own pages and many sites supply no icon and get one of ours. */
function startFaviconTimer(manager: BrowserManager, tab: BrowserTab): void {
  setTimeout(() => {
    if (tab.favicon) return
    manager.batchUpdateTabInfo(tab.id, { favicon: getDefaultFaviconByHash(ownRouteOf(tab.url) ?? '') })
  }, FAVICON_TIMEOUT)
}
