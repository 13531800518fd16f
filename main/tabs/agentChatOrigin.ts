/** Remembers from where a conversation was opened, so that the user can go back there. */
import { ownRouteOf } from '../pages'
import type { BrowserTab } from './BrowserTab'
import { isKnownHashRoute } from './routes'

/** An outside site or a page that can't be opened by route leads back to the desk. */
function originOf(address: string): string {
  const route = ownRouteOf(address)
  return route && isKnownHashRoute(route) && route !== 'desk/read' ? route : 'desk'
}

/** To be called before the tab moves. */
export function setAgentChatOrigin(tab: BrowserTab, originRoute?: string): void {
  tab.agentChatOrigin = originRoute && isKnownHashRoute(originRoute) ? originRoute : originOf(tab.url)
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
