export interface TabNavigationHistory {
  /** The last outside page that the tab has shown. */
  lastExternalUrl?: string
  /** The host itself moved the tab since it last showed an outside page. */
  isProgrammaticNavigation?: boolean
}

/** What decides whether a tab offers back and forward, and each tab's last route request. */
export class NavigationManager {
  readonly tabNavigationHistory = new Map<number, TabNavigationHistory>()
  readonly navigationDebounce = new Map<number, { route: string; timestamp: number }>()

  getTabNavigationHistory(tabId: number): TabNavigationHistory {
    const known = this.tabNavigationHistory.get(tabId)
    if (known) return known
    const history: TabNavigationHistory = {}
    this.tabNavigationHistory.set(tabId, history)
    return history
  }

  forget(tabId: number): void {
    this.tabNavigationHistory.delete(tabId)
    this.navigationDebounce.delete(tabId)
  }

  clear(): void {
    this.tabNavigationHistory.clear()
    this.navigationDebounce.clear()
  }
}
