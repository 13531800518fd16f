/** Where the user came from when a conversation was opened. */
export type AgentChatOrigin = { route: string } | { url: string }

export class AgentChatOriginTracker {
  readonly agentChatOriginByTab = new Map<number, AgentChatOrigin>()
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
