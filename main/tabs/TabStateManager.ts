import type { WebContents, WebContentsView } from 'electron'
import type { TabRecord } from '../../shared/channels/tabs'

export interface BrowserTab {
  /** Creation time in milliseconds, made unique. */
  id: number
  view: WebContentsView
  url: string
  title: string
  /** An icon's address, a key such as "default-home-icon", or empty while unknown. */
  favicon: string
  /** The route that the tab was created for; null for a tab that was created for an address. */
  creationRoute: string | null
  /** Ends everything that follows the tab's page. */
  stopFollowing: () => void
}

/** What waits for a tab's desk page to announce that it is ready. */
export interface PendingMessage {
  send: (desk: WebContents) => void
  /** Stays when the tab moves to another page before the desk was ready. */
  survivesNavigation: boolean
}

/** The tabs and all that is remembered for them; without rules of its own. */
export class TabStateManager {
  tabs: BrowserTab[] = []
  /** -1 when no tab is active. */
  activeTabId = -1
  /** The tab that was active when a tab was created. */
  readonly parentTabMap = new Map<number, number>()
  readonly pendingMessages = new Map<number, PendingMessage>()
  readonly pendingFiles = new Map<number, unknown[]>()
  /** Tabs whose desk page has announced that it is ready and has stayed since. */
  readonly readyDesks = new Set<number>()
  readonly faviconTimeouts = new Map<number, NodeJS.Timeout>()
  readonly refreshUrlCache = new Map<number, string>()

  records(): TabRecord[] {
    return this.tabs.map(({ id, url, title, favicon }) => ({
      id,
      url,
      title,
      active: id === this.activeTabId,
      favicon,
    }))
  }

  forget(tabId: number): void {
    clearTimeout(this.faviconTimeouts.get(tabId))
    for (const held of this.perTab()) held.delete(tabId)
  }

  clear(): void {
    for (const timer of this.faviconTimeouts.values()) clearTimeout(timer)
    for (const held of this.perTab()) held.clear()
    this.parentTabMap.clear()
    this.tabs = []
    this.activeTabId = -1
  }

  sizes(): Record<string, number> {
    return {
      parentTabMap: this.parentTabMap.size,
      pendingMessages: this.pendingMessages.size,
      faviconTimeouts: this.faviconTimeouts.size,
      refreshUrlCache: this.refreshUrlCache.size,
    }
  }

  private perTab() {
    return [this.pendingMessages, this.pendingFiles, this.readyDesks, this.faviconTimeouts, this.refreshUrlCache]
  }
}
