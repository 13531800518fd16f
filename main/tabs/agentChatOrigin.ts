/** Remembers from where a conversation was opened, so that the user can go back there. */
import type { BrowserManager } from './BrowserManager'
import { isKnownHashRoute, ownRouteOf } from './routes'
import type { BrowserTab } from './TabStateManager'

export class AgentChatOriginTracker {
  /** The route from which a conversation was opened; "desk" when that was an outside site. */
  readonly agentChatOriginByTab = new Map<number, string>()
  readonly lastInternalRouteByTab = new Map<number, string>()

  forget(tabId: number): void {
    this.agentChatOriginByTab.delete(tabId)
    this.lastInternalRouteByTab.delete(tabId)
  }

  clear(): void {
    this.agentChatOriginByTab.clear()
    this.lastInternalRouteByTab.clear()
  }
}

/** An outside site or a page that can't be opened by route leads back to the desk. */
function originOf(address: string): string {
  const route = ownRouteOf(address)
  return route && isKnownHashRoute(route) && route !== 'desk/read' ? route : 'desk'
}

/** To be called before the tab moves. */
export function setAgentChatOrigin(manager: BrowserManager, tab: BrowserTab, originRoute?: string): void {
  const route = originRoute && isKnownHashRoute(originRoute) ? originRoute : originOf(tab.url)
  manager.agentChatOriginTracker.agentChatOriginByTab.set(tab.id, route)
}

export function recordInternalRoute(manager: BrowserManager, tabId: number, address: string): void {
  const route = ownRouteOf(address)
  if (route && route !== 'desk') manager.agentChatOriginTracker.lastInternalRouteByTab.set(tabId, route)
}

/** Each origin serves once; after it, the last own page that the tab showed. */
export async function agentChatGoBack(manager: BrowserManager): Promise<void> {
  const { agentChatOriginByTab, lastInternalRouteByTab } = manager.agentChatOriginTracker
  const tabId = manager.getActiveTabId()
  const route = agentChatOriginByTab.get(tabId) ?? lastInternalRouteByTab.get(tabId) ?? 'desk'
  agentChatOriginByTab.delete(tabId)
  if (route !== 'desk' && isKnownHashRoute(route)) manager.navigateLocal(route)
  else await manager.openHome('no-reload')
}
