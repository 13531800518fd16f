import { EventEmitter } from 'node:events'
import { app, type BrowserWindow, type LoadURLOptions, net, type Rectangle, type WebContents } from 'electron'
import type { TabRecord, TabResult } from '../../shared/channels/tabs'
import { logger } from '../log/logger'
import { loadForUser } from '../network/hostLoads'
import { safeSendToWebContents } from '../messages'
import { isRendererAddress, localRouteAddress, ownRouteOf } from '../pages'
import { closeKeepingTexts } from '../typedTexts'
import { createView } from '../windows/createView'
import { type BrowserTab, createTabRecord, isDesk, isOwnTab } from './BrowserTab'
import { errorText } from './errorText'
import {
  DESK_TITLE,
  getDefaultFaviconByHash,
  getHashTitle,
  isClosablePage,
  isDeskAddress,
  isFoldableDeskUrl,
  queryOf,
} from './routes'
import { tabAfterClosing } from './tabAfterClosing'

/** In milliseconds. A site can change its title and its icon without end: all changes within it are told together. */
const TELLING_DELAY = 20
/** In milliseconds. What is typed goes on into a page for so long after its last key. */
const TYPING_PAUSE = 5_000
const LOADING_TITLE = '加载中...'
const OFFLINE_PAGE = {
  url: localRouteAddress('offline'),
  title: getHashTitle('offline'),
  favicon: getDefaultFaviconByHash('offline'),
}

/** What the features beside the tabs can follow. */
interface TabEvents {
  /** Before its first page loads. */
  created: [tab: BrowserTab]
  /** Another tab shows. */
  activated: [tab: BrowserTab]
  /** The shown tab's view lies on top now, or elsewhere. */
  placed: []
  /** The page of the shown tab has changed its address. */
  moved: []
  /** Address, title, icon or state of any tab. */
  changed: []
  loadFailed: [tab: BrowserTab, code: number]
  /** The user wants to know whether the connection is back. */
  connectionWanted: []
  /** The view is about to be closed. */
  closing: [tab: BrowserTab]
  /** A link to the service's desk was to open a tab, though the desk is there. */
  deskLink: [query: string]
  /** The user wants to go on from this page of the window to the next one. */
  focusNext: [from: WebContents]
}

/**
 * Owns the tabs of the main window: each is an embedded view that shows an own page or an outside site. One of them,
 * the active tab, is attached to the window at a time; the others stay loaded, so that switching never reloads a page.
 */
export class BrowserManager extends EventEmitter<TabEvents> {
  tabs: BrowserTab[] = []
  /** The service can't be reached. */
  isDisconnected = false
  private activeTabId = -1
  private telling: NodeJS.Timeout | undefined

  constructor(readonly mainWindow: BrowserWindow) {
    super()
  }

  /** Answers the id of the new tab, or of an open one that shows the route already. The tab isn't activated. */
  async createTab(address: string | null, route = 'desk', options?: LoadURLOptions): Promise<number> {
    const query = address ? queryOf(address) : ''
    if (address && isFoldableDeskUrl(address)) {
      const home = this.getHomeTab()
      if (home && isDesk(home)) {
        this.emit('deskLink', query)
        return home.id
      }
      ;[address, route] = [null, 'desk']
    }
    if (!address && route !== 'desk' && route !== 'guide') {
      const open = this.tabs.find((tab) => ownRouteOf(tab.url) === route)
      if (open) return open.id
    }
    const tab = address
      ? this.addTab(address, LOADING_TITLE)
      : this.addTab(localRouteAddress(route, query), getHashTitle(route))
    this.load(tab, options)
    return tab.id
  }

  /**
   * Shows what a page opens in a new window in a new tab. A page that the shell has made for that window is also loaded by
   * the shell, in the name of the site that wants it. Without one the host loads the address itself.
   */
  openWindow(address: string, page: WebContents | undefined, options: LoadURLOptions): BrowserTab {
    const tab = this.addTab(address, LOADING_TITLE, page)
    if (!page) this.load(tab, options)
    this.activateTab(tab.id)
    return tab
  }

  /** Opens a tab and shows it. */
  async openActiveTab(address: string | null, route?: string, options?: LoadURLOptions): Promise<number> {
    const id = await this.createTab(address, route, options)
    this.activateTab(id)
    return id
  }

  activateTab(tabId: number): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    const { contentView } = this.mainWindow
    const isNew = tabId !== this.activeTabId
    for (const other of this.tabs) contentView.removeChildView(other.view)
    contentView.addChildView(tab.view)
    if (this.mainWindow.isFocused()) tab.page.focus()
    this.activeTabId = tabId
    this.emit('placed')
    if (!isNew) return
    tab.seenAt = performance.now()
    this.emit('activated', tab)
    this.updateTabsOptimized()
    const titleBar = this.mainWindow.webContents
    safeSendToWebContents(titleBar, 'tab:active-changed', tabId)
    safeSendToWebContents(titleBar, 'tab:address', tab.url)
    const route = ownRouteOf(tab.url)
    if (route === 'desk') safeSendToWebContents(tab.page, 'tab:home-activated')
    if (route === 'history') safeSendToWebContents(tab.page, 'tab:history-activated')
  }

  /** Shows the tab from which the closed one was opened, else its neighbour. Without tabs the application ends. */
  closeTab(tabId: number): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    const wasActive = this.activeTabId === tabId
    const next = tabAfterClosing(this.tabs, this.activeTabId, tabId)
    this.tabs = this.tabs.filter((other) => other !== tab)
    this.closeView(tab)
    if (wasActive) this.activeTabId = -1
    if (next !== undefined) this.activateTab(next)
    this.updateTabsOptimized()
    logger.info(`[标签页] 标签页 ${tabId} 关闭成功`)
    if (this.tabs.length > 0) return
    logger.info('All tabs closed, exiting application')
    if (wasActive) app.quit()
    else this.mainWindow.close()
  }

  /** For a page that has ended or never will: a desk takes the place of the last tab, and the application goes on. */
  closeEndedTab(tabId: number): void {
    if (this.tabs.length === 1) void this.openActiveTab(null, 'desk')
    this.closeTab(tabId)
  }

  refreshTab(tabId: number): TabResult {
    const tab = this.getTabById(tabId)
    if (!tab) return { success: false, error: 'Tab not found' }
    try {
      tab.page.reload()
      return { success: true }
    } catch (error) {
      logger.error(`Failed to refresh tab ${tabId}:`, error)
      return { success: false, error: errorText(error) }
    }
  }

  getTabs(): TabRecord[] {
    const waiting = this.getWaitingPage()
    return this.tabs.map(({ id, url, title, favicon }) => ({
      id,
      url,
      title,
      active: id === this.activeTabId,
      favicon,
      closable: isClosablePage(url),
      waiting: id === waiting?.id,
    }))
  }

  /** As the user sees them: a tab without a connection says so, whatever page waits in it. */
  getShownTabs(): TabRecord[] {
    return this.getTabs().map((record, index) =>
      this.isOffline(this.tabs[index]!) ? { ...record, ...OFFLINE_PAGE } : record,
    )
  }

  /** Whether the offline page takes the tab's place: without the service ours can't work, other sites may. */
  isOffline(tab: BrowserTab): boolean {
    if (tab.failure === 'connection') return true
    const isTyping = tab.keyAt !== undefined && performance.now() - tab.keyAt < TYPING_PAUSE
    return this.isDisconnected && !isTyping && (isOwnTab(tab) || !net.isOnline())
  }

  getTabById(tabId: number): BrowserTab | undefined {
    return this.tabs.find((tab) => tab.id === tabId)
  }

  getTabByWebContentsId(pageId: number): BrowserTab | undefined {
    return this.tabs.find(({ page }) => !page.isDestroyed() && page.id === pageId)
  }

  /** The tab in which the desk lives. Without one it is the first of all, where the desk has stood. */
  getHomeTab(): BrowserTab | undefined {
    const desks = this.tabs.filter(isDesk)
    return desks.find(({ id }) => id === this.activeTabId) ?? desks[0] ?? this.tabs[0]
  }

  /** The web page that was seen last, while the desk is in front. */
  getWaitingPage(): BrowserTab | undefined {
    if (!isDeskAddress(this.getActiveTab()?.url ?? '')) return undefined
    const sites = this.tabs.filter(({ url }) => !isRendererAddress(url))
    return sites.toSorted((one, other) => (other.seenAt ?? 0) - (one.seenAt ?? 0))[0]
  }

  /** -1 when no tab is active. */
  getActiveTabId(): number {
    return this.activeTabId
  }

  getActiveTab(): BrowserTab | undefined {
    return this.getTabById(this.activeTabId)
  }

  /** Takes the given fields that aren't empty, and tells the title bar of a change. */
  batchUpdateTabInfo(tabId: number, changes: Partial<Pick<BrowserTab, 'title' | 'url' | 'favicon'>>): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    const { url, title, favicon } = tab
    tab.url = changes.url || url
    tab.title = changes.title || title
    tab.favicon = changes.favicon || favicon
    if (tab.url === url && tab.title === title && tab.favicon === favicon) return
    this.telling ??= setTimeout(() => this.updateTabsOptimized(), TELLING_DELAY)
  }

  /** Pushes the tab list to the title bar. */
  updateTabsOptimized(): void {
    clearTimeout(this.telling)
    this.telling = undefined
    if (this.mainWindow.isDestroyed()) return
    this.showWindowTitle()
    safeSendToWebContents(this.mainWindow.webContents, 'tab:list-changed', this.getShownTabs())
    this.emit('changed')
  }

  /** Places the active tab. */
  setBounds(bounds: Rectangle): void {
    this.getActiveTab()?.view.setBounds(bounds)
    this.emit('placed')
  }

  /** Releases everything: when the main window is gone, and when the application quits. */
  cleanupEventListeners(): void {
    logger.info('[清理] 开始清理BrowserManager资源', { tabs: this.tabs.length })
    for (const tab of this.tabs.splice(0)) this.closeView(tab)
    this.activeTabId = -1
    this.removeAllListeners()
  }

  private addTab(url: string, title: string, page?: WebContents): BrowserTab {
    const id = Math.max(Date.now(), (this.tabs.at(-1)?.id ?? 0) + 1)
    const isVisible = (): boolean => id === this.activeTabId
    const view = createView(this.mainWindow, { role: 'main_chat', isVisible, page })
    const tab = createTabRecord({ id, view, url, title, parentId: this.getActiveTab()?.id })
    this.tabs.push(tab)
    tab.page.once('destroyed', () => this.handlePageGone(tab))
    this.emit('created', tab)
    logger.info(`Tab ${id} created:`, title, url)
    this.updateTabsOptimized()
    return tab
  }

  private load({ id, page, url }: BrowserTab, options?: LoadURLOptions): void {
    loadForUser(page, url, options).catch((error: unknown) => logger.info(`Tab ${id} load ended:`, error))
  }

  /** A page may close itself. Its tab goes with it, the last one after a desk has come. */
  private handlePageGone(tab: BrowserTab): void {
    if (!this.tabs.includes(tab)) return
    // whatever the user looks at meanwhile stays
    if (tab.id !== this.activeTabId) tab.parentId = undefined
    this.closeEndedTab(tab.id)
  }

  private showWindowTitle(): void {
    this.mainWindow.setTitle(this.getShownTabs().find(({ active }) => active)?.title || DESK_TITLE)
  }

  /** The view leaves the window before its page is closed, which frees the page's memory. */
  private closeView(tab: BrowserTab): void {
    const { page } = tab
    if (!this.mainWindow.isDestroyed()) this.mainWindow.contentView.removeChildView(tab.view)
    if (page.isDestroyed()) return
    this.emit('closing', tab)
    closeKeepingTexts(page)
  }
}
