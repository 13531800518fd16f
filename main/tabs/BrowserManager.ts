import { app, type BrowserWindow, type Rectangle, WebContentsView } from 'electron'
import type { Arguments, Pushes } from '../../shared/channels'
import type {
  HandleOperationRequest,
  NavigationResult,
  OpenNormalChatPayload,
  OpenPersonalityChatPayload,
} from '../../shared/channels/navigation'
import type { TabRecord, TabResult } from '../../shared/channels/tabs'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { type FeatureWindows, setupFeatureWindows } from '../featureWindows/featureWindows'
import { registerStatisticsSurface, scheduleForegroundUpdate } from '../statistics'
import { sandboxedPage } from '../windows/pagePreferences'
import { setupWorkbenchRelays } from '../workbench/titleBarRelays'
import { AgentChatOriginTracker } from './agentChatOrigin'
import { Bookmarks } from '../bookmarks/bookmarks'
import { setupBookmarkHandlers } from '../bookmarks/requests'
import { type Companions, createCompanions } from './companions'
import { ensureDeskAndGetActiveView } from './deskRequests'
import { errorText } from './errorText'
import { navigateLocal } from './navigation'
import { setupNavigationHandlers } from './navigationRequests'
import { NavigationManager, notifyNavigationStateChanged, updateTabNavigationHistory } from './navigationState'
import {
  ensureDeskAndSendUploadInActiveTab,
  openBotCenter,
  openHome,
  openNormalChat,
  openPersonalityChat,
  openPersonalSpace,
} from './openRequests'
import { followPageKeys } from './pageControls'
import { followPage, stopFollowingPage } from './pageEvents'
import { setupPageReadyHandlers } from './pageNotices'
import {
  DESK_TITLE,
  getDefaultFaviconByHash,
  getHashTitle,
  isClosablePage,
  isDeskAddress,
  isFoldableDeskUrl,
  localRouteAddress,
  ownRouteOf,
  queryOf,
} from './routes'
import type { LayoutManager } from '../sidePanel/LayoutManager'
import { setupSidePanelHandlers } from '../sidePanel/requests'
import { setupTabHandlers } from './tabRequests'
import { type BrowserTab, TabStateManager } from './TabStateManager'

const LOADING_TITLE = '加载中...'
const OFFLINE_PAGE = {
  url: localRouteAddress('offline'),
  title: getHashTitle('offline'),
  favicon: getDefaultFaviconByHash('offline'),
}

/**
 * Owns the tabs of the main window: each is an embedded view that shows an own page or an outside site. One of them,
 * the active tab, is attached to the window at a time; the others stay loaded, so that switching never reloads a page.
 */
export class BrowserManager {
  readonly tabStateManager = new TabStateManager()
  readonly navigationManager = new NavigationManager()
  readonly agentChatOriginTracker = new AgentChatOriginTracker()
  readonly bookmarks = new Bookmarks()
  readonly companions: Companions
  readonly featureWindows: FeatureWindows
  layoutManager: LayoutManager | undefined
  private readonly undo: Array<() => void>

  constructor(readonly mainWindow: BrowserWindow) {
    this.companions = createCompanions(mainWindow, this)
    this.featureWindows = setupFeatureWindows(mainWindow, this)
    this.undo = [
      this.featureWindows.dispose,
      ...setupWorkbenchRelays(mainWindow, this),
      ...setupTabHandlers(this),
      ...setupNavigationHandlers(this),
      ...setupBookmarkHandlers(this),
      ...setupSidePanelHandlers(this),
      ...setupPageReadyHandlers(this),
    ]
    followPageKeys(this, mainWindow.webContents)
    mainWindow.on('closed', () => this.cleanupEventListeners())
  }

  /** Answers the id of the new tab, or of an open one that shows the route already. The tab isn't activated. */
  async createTab(address: string | null, route = 'desk'): Promise<number> {
    const { tabs, activeTabId, parentTabMap } = this.tabStateManager
    const query = address ? queryOf(address) : ''
    if (address && isFoldableDeskUrl(address)) [address, route] = [null, 'desk']
    if (!address && route !== 'desk' && route !== 'guide') {
      const open = tabs.find((tab) => ownRouteOf(tab.url) === route)
      if (open) return open.id
    }
    const view = new WebContentsView({ webPreferences: sandboxedPage() })
    const tab: BrowserTab = {
      id: Math.max(Date.now(), (tabs.at(-1)?.id ?? 0) + 1),
      view,
      url: address || localRouteAddress(route, query),
      title: address ? LOADING_TITLE : getHashTitle(route),
      favicon: '',
    }
    if (activeTabId !== -1) parentTabMap.set(tab.id, activeTabId)
    tabs.push(tab)
    updateTabNavigationHistory(this, tab.id, tab.url)
    followPage(this, tab)
    const isActive = (): boolean => tab.id === this.getActiveTabId()
    registerStatisticsSurface(view.webContents, 'main_chat', this.mainWindow, isActive)
    logger.info(`Tab ${tab.id} created:`, tab.title, tab.url)
    view.webContents.loadURL(tab.url).catch((error: unknown) => logger.info(`Tab ${tab.id} load ended:`, error))
    this.updateTabsOptimized()
    return tab.id
  }

  /** Opens a tab and shows it. */
  async openActiveTab(address: string | null, route?: string): Promise<number> {
    const id = await this.createTab(address, route)
    this.activateTab(id)
    return id
  }

  activateTab(tabId: number): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    const { contentView } = this.mainWindow
    const isNew = tabId !== this.getActiveTabId()
    for (const other of this.tabStateManager.tabs) contentView.removeChildView(other.view)
    contentView.addChildView(tab.view)
    if (this.mainWindow.isFocused()) tab.view.webContents.focus()
    if (!isNew) {
      this.companions.networkMonitor.coverActiveTab()
      return
    }
    this.tabStateManager.activeTabId = tabId
    void scheduleForegroundUpdate()
    this.layoutManager?.applyCurrentLayout()
    this.showWindowTitle()
    const titleBar = this.mainWindow.webContents
    safeSendToWebContents(titleBar, 'tab:active-changed', tabId)
    safeSendToWebContents(titleBar, 'tab:address', tab.url)
    const route = ownRouteOf(tab.url)
    if (route === 'desk') safeSendToWebContents(tab.view.webContents, 'tab:home-activated')
    if (route === 'history') safeSendToWebContents(tab.view.webContents, 'tab:history-activated')
    setTimeout(() => notifyNavigationStateChanged(this, tabId), 50)
  }

  /** Shows the tab from which the closed one was opened, else its neighbour. Without tabs the application ends. */
  closeTab(tabId: number): void {
    const state = this.tabStateManager
    const tab = this.getTabById(tabId)
    if (!tab) return
    const wasActive = state.activeTabId === tabId
    const next = state.tabAfterClosing(tabId)
    this.closeView(tab)
    state.forget(tabId)
    this.navigationManager.forget(tabId)
    this.agentChatOriginTracker.forget(tabId)
    if (next !== undefined) this.activateTab(next)
    this.updateTabsOptimized()
    logger.info(`[标签页] 标签页 ${tabId} 关闭成功`)
    if (state.tabs.length > 0) return
    logger.info('All tabs closed, exiting application')
    if (wasActive) app.quit()
    else this.mainWindow.close()
  }

  refreshTab(tabId: number): TabResult {
    const tab = this.getTabById(tabId)
    if (!tab) return { success: false, error: 'Tab not found' }
    try {
      tab.view.webContents.reload()
      return { success: true }
    } catch (error) {
      logger.error(`Failed to refresh tab ${tabId}:`, error)
      return { success: false, error: errorText(error) }
    }
  }

  getTabs(): TabRecord[] {
    return this.tabStateManager.records().map((record) => ({ ...record, closable: isClosablePage(record.url) }))
  }

  /** As the user sees them: a tab without a connection says so, whatever page waits in it. */
  getShownTabs(): TabRecord[] {
    const { tabs } = this.tabStateManager
    return this.getTabs().map((record, index) =>
      this.companions.networkMonitor.isOffline(tabs[index]!) ? { ...record, ...OFFLINE_PAGE } : record,
    )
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
    return this.tabStateManager.tabs.find(({ url }) => ownRouteOf(url)?.includes(text))?.view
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

  /** Takes the given fields that aren't empty, and tells the title bar of a change. */
  batchUpdateTabInfo(tabId: number, changes: Partial<Pick<BrowserTab, 'title' | 'url' | 'favicon'>>): void {
    const tab = this.getTabById(tabId)
    if (!tab) return
    const { url, title, favicon } = tab
    tab.url = changes.url || url
    tab.title = changes.title || title
    tab.favicon = changes.favicon || favicon
    if (tab.url === url && tab.title === title && tab.favicon === favicon) return
    this.updateTabsOptimized()
  }

  /** Pushes the tab list to the title bar. */
  updateTabsOptimized(): void {
    if (this.mainWindow.isDestroyed()) return
    this.showWindowTitle()
    safeSendToWebContents(this.mainWindow.webContents, 'tab:list-changed', this.getShownTabs())
  }

  setLayoutManager(layoutManager: LayoutManager): void {
    this.layoutManager = layoutManager
  }

  /** Places the active tab. */
  setBounds(bounds: Rectangle): void {
    this.getActiveTab()?.view.setBounds(bounds)
    this.companions.networkMonitor.coverActiveTab()
  }

  navigateLocal(route: string, request?: HandleOperationRequest): NavigationResult {
    return navigateLocal(this, route, request)
  }

  openNormalChat(payload: OpenNormalChatPayload): Promise<NavigationResult> {
    return openNormalChat(this, payload)
  }

  openPersonalityChat(payload: OpenPersonalityChatPayload): Promise<NavigationResult> {
    return openPersonalityChat(this, payload)
  }

  openPersonalSpace(): Promise<NavigationResult> {
    return openPersonalSpace(this)
  }

  openBotCenter(): Promise<NavigationResult> {
    return openBotCenter(this)
  }

  openHome(mode: string): Promise<NavigationResult> {
    return openHome(this, mode)
  }

  ensureDeskAndGetActiveView(): Promise<WebContentsView | undefined> {
    return ensureDeskAndGetActiveView(this)
  }

  ensureDeskAndSendUploadInActiveTab(files: unknown): Promise<NavigationResult> {
    return ensureDeskAndSendUploadInActiveTab(this, files)
  }

  /** To the settings page, in a tab and in its own window. */
  sendToSettings<K extends keyof Pushes>(name: K, ...values: Arguments<Pushes[K]>): void {
    const pages = [this.getTabViewByHash('settings')?.webContents, this.featureWindows.settingsContents()]
    for (const page of pages) if (page) safeSendToWebContents(page, name, ...values)
  }

  /** Shows the side panel, as far as the active tab allows it. */
  openAiChat(): void {
    if (!this.layoutManager?.getAiChatVisibility()) this.layoutManager?.handleAiChatToggle(true)
  }

  /** Releases everything: when the main window is gone, and when the application quits. */
  cleanupEventListeners(): void {
    logger.info('[清理] 开始清理BrowserManager资源', this.tabStateManager.sizes())
    for (const undo of this.undo.splice(0)) undo()
    for (const tab of this.tabStateManager.tabs) this.closeView(tab)
    this.tabStateManager.clear()
    this.navigationManager.clear()
    this.agentChatOriginTracker.clear()
    for (const companion of Object.values(this.companions)) companion.cleanup()
  }

  private showWindowTitle(): void {
    this.mainWindow.setTitle(this.getShownTabs().find(({ active }) => active)?.title || DESK_TITLE)
  }

  /** The view leaves the window before its page is closed, which frees the page's memory. */
  private closeView({ view }: BrowserTab): void {
    const page = view.webContents
    if (!this.mainWindow.isDestroyed()) this.mainWindow.contentView.removeChildView(view)
    if (page.isDestroyed()) return
    stopFollowingPage(page)
    page.close()
  }
}
