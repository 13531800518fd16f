/** Moves a tab to an address, or to a route of the page program. */
import type { HandleOperationRequest, NavigationResult } from '../../shared/channels/navigation'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { hasUrlScheme, localRouteAddress, resolveDeepLinkAlias } from '../pages'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab, DeskMessage } from './BrowserTab'
import { loadInTab, openOnDesk } from './deskRequests'
import { markAsProgrammaticNavigation } from './navigationState'
import { getHashTitle, isFoldableDeskUrl, isKnownHashRoute, isRemoteReadingPage, queryOf } from './routes'
import { isAddress, logSecurityEvent } from '../network/UrlSecurity'

/** A route that was asked for twice within this time is loaded once. */
const NAVIGATION_DEBOUNCE_TIME = 500

function load(tab: BrowserTab, address: string): void {
  loadInTab(tab, address).catch((error: unknown) => logger.warn(`Tab ${tab.id} did not load ${address}:`, error))
}

export const showRoute = (tab: BrowserTab, route: string, query = ''): void =>
  load(tab, localRouteAddress(route, query))

/** To an address as a page or the user gives it. */
export function navigate(manager: BrowserManager, tabId: number, address: unknown): NavigationResult {
  if (typeof address !== 'string') return { success: false, error: 'Invalid URL' }
  const refuse = (error: string): NavigationResult => {
    logSecurityEvent({ details: error, source: 'navigate', url: address })
    return { success: false, error }
  }
  // as the page would read it: a line break may hide a scheme
  const target = resolveDeepLinkAlias(address) ?? (isAddress(address) ? new URL(address).href : address.trim())
  if (hasUrlScheme(target) && !/^https?:/i.test(target)) return refuse('Unsupported protocol')
  const tab = manager.getTabById(tabId)
  if (!tab) return { success: false, error: 'Tab not found' }
  if (isKnownHashRoute(target)) {
    showRoute(tab, target)
    return { success: true, navigated: true, route: target }
  }
  if (!isAddress(target)) return refuse('Invalid URL')
  if (isRemoteReadingPage(target)) {
    showRoute(tab, 'desk/read')
    return { success: true, redirected: true }
  }
  if (isFoldableDeskUrl(target)) {
    showRoute(tab, 'desk', queryOf(target))
    return { success: true, redirected: true }
  }
  load(tab, target)
  return { success: true }
}

/** A tab's own page asks to show a route in its place; the desk has a place of its own. */
export function handleRouteNavigation(manager: BrowserManager, tabId: number, route: string): NavigationResult {
  const tab = manager.getTabById(tabId)
  if (!tab) return { success: false, error: 'Tab not found' }
  const last = tab.routeRequest
  const timestamp = Date.now()
  if (last?.route === route && timestamp - last.timestamp < NAVIGATION_DEBOUNCE_TIME) {
    logger.warn(`Navigation to ${route} debounced after ${timestamp - last.timestamp}ms`)
    return { success: false, error: 'Navigation debounced' }
  }
  tab.routeRequest = { route, timestamp }
  if (!isKnownHashRoute(route)) return { success: false, error: 'Invalid route' }
  if (route === 'desk') comeToDesk(manager)
  else {
    markAsProgrammaticNavigation(tab)
    showRoute(tab, route)
  }
  return { success: true, route, tabId }
}

const comeToDesk = (manager: BrowserManager, send?: DeskMessage): void =>
  void openOnDesk(manager, send).catch((error: unknown) => logger.warn('Failed to open the desk:', error))

const handOver =
  ({ buttonsName, text, force, ...rest }: HandleOperationRequest): DeskMessage =>
  (desk) => {
    if (buttonsName || text) safeSendToWebContents(desk, 'desk:operation', { buttonsName, text, force })
    else safeSendToWebContents(desk, 'desk:question', rest)
  }

/** The desk comes forward for a request. Other routes show in the active tab, and the request waits there for a desk. */
export function navigateLocal(
  manager: BrowserManager,
  route: string,
  request?: HandleOperationRequest,
): NavigationResult {
  if (!isKnownHashRoute(route)) return { success: false, error: 'Invalid route' }
  const send = request && handOver(request)
  if (route === 'desk') {
    comeToDesk(manager, send)
    return { success: true, route, title: getHashTitle(route) }
  }
  const tab = manager.getActiveTab()
  if (!tab) return { success: false, error: 'Tab not found' }
  if (send) tab.desk.pending = { send, survivesNavigation: true }
  markAsProgrammaticNavigation(tab)
  showRoute(tab, route)
  return { success: true, route, title: getHashTitle(route) }
}
