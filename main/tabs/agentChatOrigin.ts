/** Remembers from where a conversation was opened, so that the user can go back there. */
import { ownRouteOf } from '../pages'
import type { BrowserTab } from './BrowserTab'
import { isKnownHashRoute } from './routes'

/**
 * The route of what was in front. An outside site or a page that can't be opened by route leads back to the desk.
 * @param named the route that the asking page names itself
 */
export function originOf(address: string, named = ''): string {
  const route = isKnownHashRoute(named) ? named : ownRouteOf(address)
  return route && isKnownHashRoute(route) && route !== 'desk/read' ? route : 'desk'
}

export function recordInternalRoute(tab: BrowserTab, address: string): void {
  const route = ownRouteOf(address)
  if (route && route !== 'desk') tab.lastInternalRoute = route
}

/** Each origin serves once; after it, the last own page that the tab showed. */
export function takeAgentChatOrigin(tab: BrowserTab): string {
  const route = tab.agentChatOrigin ?? tab.lastInternalRoute ?? 'desk'
  tab.agentChatOrigin = undefined
  return isKnownHashRoute(route) ? route : 'desk'
}
