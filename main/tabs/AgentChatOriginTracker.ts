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
