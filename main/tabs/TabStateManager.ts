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
  /** Why the tab's page couldn't be loaded; gone with the next page. */
  failure?: 'site' | 'connection'
}

export type DeskMessage = (desk: WebContents) => void

/** What a tab's desk page is to open as soon as it listens. */
interface PendingMessage {
  send: DeskMessage
  /** Stays when the tab shows another page first. */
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
  /** What is to happen besides, in this order; unlike a pending message it isn't replaced by a newer one. */
  readonly deskWaiters = new Map<number, DeskMessage[]>()
  /** Tabs whose desk page has announced that it listens and has stayed since. */
  readonly readyDesks = new Set<number>()
  /** Tabs that the host is moving to the desk. */
  readonly loadingDesks = new Set<number>()
  readonly faviconTimeouts = new Map<number, NodeJS.Timeout>()

  records(): Omit<TabRecord, 'closable'>[] {
    return this.tabs.map(({ id, url, title, favicon }) => ({
      id,
      url,
      title,
      active: id === this.activeTabId,
      favicon,
    }))
  }

  /**
   * The tab to show once this one is closed: the one from which it was opened, else the active tab's neighbour on the
   * right or, at the end, on the left. None when the shown tab stays.
   */
  tabAfterClosing(tabId: number): number | undefined {
    const remaining = this.tabs.filter(({ id }) => id !== tabId)
    const parentId = this.parentTabMap.get(tabId)
    if (remaining.some(({ id }) => id === parentId)) return parentId
    if (tabId !== this.activeTabId) return undefined
    const position = this.tabs.findIndex(({ id }) => id === tabId)
    return (remaining[position] ?? remaining.at(-1))?.id
  }

  forget(tabId: number): void {
    this.tabs = this.tabs.filter(({ id }) => id !== tabId)
    if (this.activeTabId === tabId) this.activeTabId = -1
    this.parentTabMap.delete(tabId)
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
    }
  }

  private perTab() {
    return [this.pendingMessages, this.deskWaiters, this.readyDesks, this.loadingDesks, this.faviconTimeouts]
  }
}
