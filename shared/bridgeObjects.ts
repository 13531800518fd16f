/** The objects that the bridge scripts put on `window`. Which page gets which is told in `bridge/README.md`. */
import type { Answer, Arguments, Pushes, Requests } from './channels'
import type { AppearancePreference, DesktopAppearance } from './channels/appearance'
import type { CaptureAskOptions, CapturePushes } from './channels/capture'
import type { ChatRouteDecision, StatisticsContext } from './channels/statistics'
import type { PageConfiguration } from './config/configuration'
import type { DesktopTool } from './platform'

/**
 * Takes no name and no callback, so whoever subscribes has to keep the function that came back.
 * The bridge types here offer no other way to end a Listen.
 */
export type Remover = () => void
/** The event is an empty record: the shell's own would let a page past the access lists. */
export type MessageCallback = (event: unknown, ...values: unknown[]) => void
/**
 * The request maps state the plain answer; the promise is added here. For "download:history" this
 * is Promise<DownloadRecord[]>. Methods whose own parameters differ from those of the request use
 * it directly, and the others use Ask.
 */
type AnswerOf<K extends keyof Requests> = Promise<Answer<Requests[K]>>
/** Asks the host for exactly this request. */
type Ask<K extends keyof Requests> = (...values: Arguments<Requests[K]>) => AnswerOf<K>
/** Listens for exactly this push; the returned function ends that. */
type Listen<K extends keyof Pushes> = (callback: (...values: Arguments<Pushes[K]>) => void) => Remover

/**
 * Names are plain strings and values unknown, so the compiler checks neither against the message
 * maps. The optional members exist only on some bridges: test for them before a call.
 */
export interface PageChannel {
  /** Only the tab bridge passes more than one value. */
  send(name: string, ...values: unknown[]): void
  invoke(name: string, ...values: unknown[]): Promise<unknown>
  /** The settings and capture bridges answer no remover. */
  receive(name: string, callback: MessageCallback): Remover | undefined
  /**
   * Where receive gives back undefined, this is the way to stop listening, so the page has to keep
   * the callback that it passed.
   */
  removeListener(name: string, callback: MessageCallback): void
  getStoreValue(key: string, fallback?: unknown): Promise<unknown>
  setStoreValue?(key: string, value: unknown): Promise<void>
  deleteStoreValue?(key: string): Promise<boolean>
  hasStoreValue?(key: string): Promise<boolean>
  on?(name: string, callback: MessageCallback): void
  once?(name: string, callback: MessageCallback): void
  removeAllListeners?(name: string): void
  /**
   * These three are tied to their requests, unlike the members above: getHistory(20) resolves to
   * at most 20 records, and getHistory() to all of them.
   */
  getHistory?: Ask<'download:history'>
  selectHistoryItem?: Ask<'history:select-item'>
  updateSearchTerm?: Ask<'history:search-term'>
}

/**
 * What a page can count on once it has a tabAPI; Window adds the rest of TabApi only as Partial.
 */
export interface SettingsTabApi {
  /**
   * Only the answer follows the request map. If the parameters of "tab:create" change, the
   * compiler says nothing here, so this line has to be changed by hand.
   */
  createTab(url?: string | null): AnswerOf<'tab:create'>
  /** `message` is a message name, optionally followed by "?" and a query. */
  createTabHash(route?: string | null, message?: string | null): AnswerOf<'tab:create-route'>
  getTabs: Ask<'tab:list'>
  activateTab: Ask<'tab:activate'>
  navigate: Ask<'navigate:address'>
}

export interface TabApi extends SettingsTabApi {
  getTabId: Ask<'tab:own-id'>
  sendToMain(name: string, payload?: unknown): void
  invoke(name: string, ...values: unknown[]): Promise<unknown>
  receive(name: string, callback: MessageCallback): Remover
  removeListener(name: string, callback: MessageCallback): void
}

export interface DownloadApi {
  /**
   * Takes two strings where the request takes one object with url and name, so Ask wouldn't fit.
   * The promise can also resolve to "failed" or "cancelled": look at status before using
   * downloadId, which may be missing.
   */
  saveArtifact(url: string, name: string): AnswerOf<'download:save-artifact'>
  getDownloads: Ask<'download:list'>
  getHistory: Ask<'download:history'>
  clearHistory: Ask<'download:clear-history'>
  openFolder: Ask<'download:open-folder'>
  openFile: Ask<'download:open-file'>
  cancel: Ask<'download:cancel'>
  showNotification: Ask<'notification:show'>
  checkFileExists: Ask<'download:file-exists'>
  /**
   * Takes the text to copy, whereas openFolder, openFile, cancel and checkFileExists take the id
   * of a record.
   */
  copyLink: Ask<'download:copy-link'>
}

export interface IndexAiChatBridge {
  /** On the main window the remover silences every listener of the side panel's visibility. */
  onVisibilityChange: Listen<'side-panel:visibility'>
}
export interface AiChatBridge extends IndexAiChatBridge {
  toogleAiChat: Ask<'side-panel:toggle'>
  setAiChatWidth: Ask<'side-panel:width'>
  getCurrentTabUrlTitle: Ask<'tab:current'>
}

export interface BrowserApi {
  getPlatform: Ask<'platform:name'>
  createTab(url?: string | null): AnswerOf<'tab:create'>
  activateTab: Ask<'tab:activate'>
  closeTab: Ask<'tab:close'>
  getTabs: Ask<'tab:list'>
  closeWindow: Ask<'window:close'>
  minimizeWindow: Ask<'window:minimize'>
  maximizeWindow: Ask<'window:maximize'>
  addBookmark: Ask<'bookmark:add'>
  removeBookmark: Ask<'bookmark:remove'>
  editBookmark: Ask<'bookmark:edit'>
  getBookmarks: Ask<'bookmark:list'>
  toogleAiChat: Ask<'side-panel:toggle'>
  toogleAiChatIsVisible: Ask<'side-panel:visible'>
  navigate: Ask<'navigate:address'>
  getPageContent: Ask<'tab:content'>
  goBack: Ask<'tab:back'>
  goForward: Ask<'tab:forward'>
  refresh: Ask<'tab:refresh'>
  getNavigationState: Ask<'tab:navigation-state'>
  setAiChatWidth: Ask<'side-panel:width'>
  /**
   * From here on the members subscribe instead of asking. Each call returns its own remover, which
   * the page has to call when it no longer wants the news.
   */
  onTabsUpdated: Listen<'tab:list-changed'>
  onActiveTabChanged: Listen<'tab:active-changed'>
  onNavigationStateChanged: Listen<'tab:navigation-state-changed'>
  onUrlUpdated: Listen<'tab:url-updated'>
  onSplitterResize: Listen<'splitter:resized'>
}

/** Part of the main-window bridge's `pageChannel`. */
export interface FloatingBallApi {
  updateWindowPosition: Ask<'floating-ball:move'>
  getScreenBounds: Ask<'floating-ball:screen-bounds'>
  getWindowPosition: Ask<'floating-ball:position'>
  /**
   * Resolves to a NearTopInfo and not to a boolean. The object is truthy even when the window is
   * far from the top, so read its isNearTop.
   */
  isWindowNearTop: Ask<'floating-ball:near-top'>
  setFocusable: Ask<'floating-ball:focusable'>
  setIgnoreMouseEvents: Ask<'floating-ball:ignore-mouse'>
  snapToEdge: Ask<'floating-ball:snap'>
  getDisplayInfo: Ask<'floating-ball:display-info'>
  /**
   * Only the start of a drag takes a point; dragWindow and endDrag take none. A dragWindow outside
   * a drag can resolve to "drag-not-active".
   */
  startDrag: Ask<'floating-ball:drag-start'>
  dragWindow: Ask<'floating-ball:drag-move'>
  endDrag: Ask<'floating-ball:drag-end'>
  isMouseInBall: Ask<'floating-ball:mouse-inside'>
  resetMouseState: Ask<'floating-ball:reset-mouse'>
  /**
   * Answers at once with a boolean, while the other members here return promises. It has no entry
   * in the request map.
   */
  isDragSupported(): boolean
}

type CaptureImage = ArrayBuffer | ArrayLike<number> | ''
/**
 * Takes the prefix off the names: "capture:reset" and "capture:image" become "reset" and "image".
 * The union is tested as a whole, so a single push named without "capture:" would turn this into
 * never, and on and off would accept no event.
 */
type CaptureEvent = keyof CapturePushes extends `capture:${infer Event}` ? Event : never

export interface CaptureBridge {
  ready(): void
  ok(image: CaptureImage, bounds: unknown): void
  save(image: CaptureImage, bounds: unknown, extra?: unknown): void
  ask(image: CaptureImage, bounds: unknown, options: CaptureAskOptions): void
  cancel(): void
  /**
   * Puts the prefix back to find the callback's type: for "image" it receives the display, the
   * data URL and the pass. No remover is returned, so keep the callback for off.
   */
  on<E extends CaptureEvent>(event: E, callback: CapturePushes[`capture:${E}`]): void
  off<E extends CaptureEvent>(event: E, callback: CapturePushes[`capture:${E}`]): void
}

export interface DesktopAppearanceBridge {
  /**
   * A value and not a promise, so a page can read it before it first draws. Later changes arrive
   * through subscribe.
   */
  initial: DesktopAppearance
  set(preference: AppearancePreference): Promise<DesktopAppearance>
  subscribe: Listen<'appearance:changed'>
}

/**
 * Apart from context, each method takes a generation first. The context may be null, so check it
 * before reading from it.
 */
export interface StatisticsBridge {
  context(): Promise<StatisticsContext | null>
  track(generation: number, name: string, properties: Record<string, unknown>, requestHandle?: string): Promise<boolean>
  chatDecision(generation: number, chatKey: string): Promise<ChatRouteDecision>
  pageView(generation: number, navigationId: string, pageKey?: string): Promise<boolean>
  interaction(generation: number): Promise<boolean>
}

/**
 * The imports make this a module, so Window can only be extended inside a global declaration.
 * Every object is optional because pages get different bridges.
 */
declare global {
  interface Window {
    pageChannel?: PageChannel & Partial<FloatingBallApi>
    tabAPI?: SettingsTabApi & Partial<TabApi>
    downloadAPI?: DownloadApi
    browserAPI?: BrowserApi
    aiChat?: IndexAiChatBridge & Partial<AiChatBridge>
    screenshots?: CaptureBridge
    screenIpc?: { send(name: string, payload?: unknown): void }
    desktopAppearance?: DesktopAppearanceBridge
    rerovuZuzutopStatistics?: StatisticsBridge
    rerovuZuzutopRuntime?: { platform: string; arch: string }
    /** Only on pages of the page program. */
    desktopConfiguration?: PageConfiguration
    missingDesktopTools?: DesktopTool[]
  }
}
