import { type BrowserWindow, type Rectangle, WebContentsView } from 'electron'
import type { Bookmark, TabRecord, TabResult } from '../../shared/channels/tabs'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { bridgeScript, rendererUrlArguments } from '../pages'
import { AgentChatOriginTracker } from './AgentChatOriginTracker'
import { Bookmarks } from './bookmarks'
import { type Companions, createCompanions } from './companions'
import { NavigationManager } from './NavigationManager'
import { getHashTitle, isDeskAddress, isFoldableDeskUrl, localRouteAddress, ownRouteOf, queryOf } from './routes'
import { type BrowserTab, TabStateManager } from './TabStateManager'

/** Height of the title bar, below which the tabs and the side panel begin. */
const TAB_BAR_HEIGHT = 64
const LOADING_TITLE = '加载中...'

/**
 * Owns the tabs of the main window: each is an embedded view that shows an own page or an outside site. One of them,
 * the active tab, is attached to the window at a time; the others stay loaded, so that switching never reloads a page.
 */
export class BrowserManager {
  readonly tabStateManager = new TabStateManager()
  readonly navigationManager = new NavigationManager()
  readonly agentChatOriginTracker = new AgentChatOriginTracker()
  readonly companions: Companions
  private readonly bookmarks = new Bookmarks()

  constructor(readonly mainWindow: BrowserWindow) {
    this.companions = createCompanions(mainWindow, this)
  }

  /** Answers the id of the new tab, or of an open one that shows the route already. The tab isn't activated. */
  async createTab(address: string | null, route?: string): Promise<number> {
    const { tabs, activeTabId, parentTabMap } = this.tabStateManager
    const query = queryOf(address ?? '')
    if (address && isFoldableDeskUrl(address)) [address, route] = [null, 'desk']
    if (route && route !== 'desk' && route !== 'guide') {
      const open = tabs.find((tab) => ownRouteOf(tab.url) === route)
      if (open) return open.id
    }
    const view = new WebContentsView({
      webPreferences: {
        preload: bridgeScript('tab'),
        additionalArguments: rendererUrlArguments(),
        contextIsolation: true,
        nodeIntegration: false,
        sandbox: true,
      },
    })
    const creationRoute = address ? null : route || 'desk'
    const tab: BrowserTab = {
      id: Math.max(Date.now(), (tabs.at(-1)?.id ?? 0) + 1),
      view,
      url: address || localRouteAddress(creationRoute!, query),
      title: creationRoute === null ? LOADING_TITLE : getHashTitle(creationRoute),
      favicon: '',
      creationRoute,
      stopFollowing: () => {},
    }
    if (activeTabId !== -1) parentTabMap.set(tab.id, activeTabId)
    tabs.push(tab)
    view.webContents.loadURL(tab.url).catch((error: unknown) => logger.warn('Tab load ended:', error))
    this.updateTabsOptimized()
    return tab.id
  }

  activateTab(tabId: number): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    for (const other of this.tabStateManager.tabs) this.mainWindow.contentView.removeChildView(other.view)
    this.mainWindow.contentView.addChildView(tab.view)
    this.tabStateManager.activeTabId = tabId
    this.updateActiveTabBounds()
  }

  closeTab(tabId: number): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    this.mainWindow.contentView.removeChildView(tab.view)
    tab.view.webContents.close()
  }

  refreshTab(tabId: number): TabResult {
    const tab = this.getTabById(tabId)
    if (!tab) return { success: false, error: 'Tab not found' }
    tab.view.webContents.reload()
    return { success: true }
  }

  getTabs(): TabRecord[] {
    return this.tabStateManager.records()
  }

  getTabById(tabId: number): BrowserTab | undefined {
    return this.tabStateManager.tabs.find((tab) => tab.id === tabId)
  }

  getTabByWebContentsId(pageId: number): BrowserTab | undefined {
    return this.tabStateManager.tabs.find(
      ({ view }) => !view.webContents.isDestroyed() && view.webContents.id === pageId,
    )
  }

  getTabView(tabId: number): WebContentsView | undefined {
    return this.getTabById(tabId)?.view
  }

  /** The first tab that shows an own page whose address holds the text. */
  getTabViewByHash(text: string): WebContentsView | undefined {
    return this.tabStateManager.tabs.find(({ url }) => ownRouteOf(url) !== null && url.includes(text))?.view
  }

  getExistingDeskView(): WebContentsView | undefined {
    return this.tabStateManager.tabs.find(({ url }) => isDeskAddress(url))?.view
  }

  /** -1 when no tab is active. */
  getActiveTabId(): number {
    return this.tabStateManager.activeTabId
  }

  getActiveTab(): BrowserTab | undefined {
    return this.getTabById(this.tabStateManager.activeTabId)
  }

  /** Pushes the tab list to the title bar. */
  updateTabsOptimized(): void {
    safeSendToWebContents(this.mainWindow.webContents, 'tab:list-changed', this.getTabs())
  }

  setBounds(bounds: Rectangle): void {
    this.getActiveTab()?.view.setBounds(bounds)
  }

  updateActiveTabBounds(): void {
    const [width = 0, height = 0] = this.mainWindow.getContentSize()
    this.setBounds({ x: 0, y: TAB_BAR_HEIGHT, width, height: height - TAB_BAR_HEIGHT })
  }

  getBookmarks(): Bookmark[] {
    return this.bookmarks.list()
  }

  /** Releases everything; also called when the application quits. */
  cleanupEventListeners(): void {
    for (const tab of this.tabStateManager.tabs) if (!tab.view.webContents.isDestroyed()) tab.view.webContents.close()
    this.tabStateManager.clear()
  }
}
