/** The objects that the bridge scripts put on `window`. Which page gets which is told in `bridge/README.md`. */
import type { AppearancePreference, DesktopAppearance } from './channels/appearance'
import type { ChatRouteDecision, StatisticsContext } from './channels/statistics'
import type { Bookmark, CreateTabResult, NavigationState, TabRecord, TabResult } from './channels/tabs'
import type { PageConfiguration } from './config/configuration'

export type Remover = () => void
export type MessageCallback = (event: unknown, ...values: unknown[]) => void

export interface PageChannel {
  send(name: string, ...values: unknown[]): void
  invoke(name: string, ...values: unknown[]): Promise<unknown>
  /** The settings and capture bridges answer no remover. */
  receive(name: string, callback: MessageCallback): Remover | undefined
  removeListener(name: string, callback: MessageCallback): void
  getStoreValue(key: string, fallback?: unknown): Promise<unknown>
  setStoreValue?(key: string, value: unknown): Promise<void>
  deleteStoreValue?(key: string): Promise<boolean>
  hasStoreValue?(key: string): Promise<boolean>
  on?(name: string, callback: MessageCallback): void
  once?(name: string, callback: MessageCallback): void
  removeAllListeners?(name: string): void
}

export interface TabApi {
  getTabId?(): Promise<number | null>
  createTab(url?: string | null): Promise<CreateTabResult>
  createTabHash(route?: string | null, message?: string | null): Promise<CreateTabResult>
  getTabs(): Promise<TabRecord[]>
  activateTab(tabId: number): Promise<TabResult>
  navigate(tabId: number, url: string): Promise<TabResult>
}

export interface BrowserApi {
  getPlatform(): Promise<string>
  createTab(url?: string | null): Promise<CreateTabResult>
  activateTab(tabId: number): Promise<TabResult>
  closeTab(tabId: number): Promise<TabResult & { tabs: TabRecord[] }>
  getTabs(): Promise<TabRecord[]>
  closeWindow(): Promise<void>
  minimizeWindow(): Promise<void>
  maximizeWindow(): Promise<void>
  getBookmarks(): Promise<Bookmark[]>
  goBack(tabId: number): Promise<TabResult>
  goForward(tabId: number): Promise<TabResult>
  refresh(tabId: number): Promise<TabResult>
  onTabsUpdated(callback: (tabs: TabRecord[]) => void): Remover
  onActiveTabChanged(callback: (tabId: number) => void): Remover
  onNavigationStateChanged(callback: (state: NavigationState) => void): Remover
}

export interface DesktopAppearanceBridge {
  initial: DesktopAppearance
  set(preference: AppearancePreference): Promise<DesktopAppearance>
  subscribe(callback: (appearance: DesktopAppearance) => void): Remover
}

export interface StatisticsBridge {
  context(): Promise<StatisticsContext | undefined>
  track(generation: number, name: string, properties: object, requestHandle?: string): Promise<boolean>
  chatDecision(generation: number, chatKey: string): Promise<ChatRouteDecision>
  pageView(generation: number, navigationId: string, pageKey?: string): Promise<boolean>
  interaction(generation: number): Promise<boolean>
}

declare global {
  interface Window {
    pageChannel?: PageChannel
    tabAPI?: TabApi
    browserAPI?: BrowserApi
    desktopAppearance?: DesktopAppearanceBridge
    rerovuZuzutopStatistics?: StatisticsBridge
    rerovuZuzutopRuntime?: { platform: string; arch: string }
    /** Only on pages of the page program. */
    desktopConfiguration?: PageConfiguration
  }
}
