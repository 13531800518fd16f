/** For the main window's title bar, the floating ball, the image viewer and the update window. */
import { contextBridge } from 'electron'
import type { BrowserApi, FloatingBallApi, IndexAiChatBridge, PageChannel } from '../shared/bridgeObjects'
import { exposeAppearance } from './appearance'
import { createIpcListenerRegistry } from './listeners'
import { ask, invoke, send } from './messages'
import { exposeConfiguration, exposeRuntime } from './pageFacts'

/**
 * Everything below that listens shares this registry, so its clean-up when the page goes away
 * covers them together. Its functions are closures and can be taken out of the object without
 * losing their state.
 */
const listeners = createIpcListenerRegistry()
const { receive, removeListener, removeAllListeners, onPush } = listeners

const browserAPI: BrowserApi = {
  getPlatform: () => ask('platform:name'),
  // An empty or missing address reaches the host as null.
  createTab: (url) => ask('tab:create', url || null),
  activateTab: (tabId) => ask('tab:activate', tabId),
  closeTab: (tabId) => ask('tab:close', tabId),
  getTabs: () => ask('tab:list'),
  closeWindow: () => ask('window:close'),
  minimizeWindow: () => ask('window:minimize'),
  maximizeWindow: () => ask('window:maximize'),
  addBookmark: (title, url) => ask('bookmark:add', title, url),
  removeBookmark: (id) => ask('bookmark:remove', id),
  editBookmark: (id, title, url) => ask('bookmark:edit', id, title, url),
  getBookmarks: () => ask('bookmark:list'),
  toogleAiChat: () => ask('side-panel:toggle'),
  toogleAiChatIsVisible: () => ask('side-panel:visible'),
  navigate: (tabId, url) => ask('navigate:address', tabId, url),
  getPageContent: (tabId) => ask('tab:content', tabId),
  goBack: (tabId) => ask('tab:back', tabId),
  goForward: (tabId) => ask('tab:forward', tabId),
  refresh: (tabId) => ask('tab:refresh', tabId),
  getNavigationState: (tabId) => ask('tab:navigation-state', tabId),
  setAiChatWidth: (width) => ask('side-panel:width', width),
  // This and the other "on" methods here answer a remover, and their callbacks get the pushed
  // values without an event.
  onTabsUpdated: (callback) => onPush('tab:list-changed', callback),
  onActiveTabChanged: (callback) => onPush('tab:active-changed', callback),
  onNavigationStateChanged: (callback) => onPush('tab:navigation-state-changed', callback),
  onUrlUpdated: (callback) => onPush('tab:url-updated', callback),
  onSplitterResize: (callback) => onPush('splitter:resized', callback),
}

/**
 * Not exposed under a name of its own: its methods are spread into pageChannel below, so a name
 * used in both would take the ball's version.
 */
const floatingBall: FloatingBallApi = {
  updateWindowPosition: (x, y) => ask('floating-ball:move', x, y),
  getScreenBounds: () => ask('floating-ball:screen-bounds'),
  getWindowPosition: () => ask('floating-ball:position'),
  isWindowNearTop: () => ask('floating-ball:near-top'),
  setFocusable: (focusable) => ask('floating-ball:focusable', focusable),
  setIgnoreMouseEvents: (ignored) => ask('floating-ball:ignore-mouse', ignored),
  snapToEdge: (direction) => ask('floating-ball:snap', direction),
  getDisplayInfo: () => ask('floating-ball:display-info'),
  startDrag: (x, y) => ask('floating-ball:drag-start', x, y),
  // Carries no coordinates, unlike startDrag, which sends the point where the drag begins.
  dragWindow: () => ask('floating-ball:drag-move'),
  endDrag: () => ask('floating-ball:drag-end'),
  isMouseInBall: () => ask('floating-ball:mouse-inside'),
  resetMouseState: () => ask('floating-ball:reset-mouse'),
  // Answered here without asking the host, and so a plain boolean at once.
  isDragSupported: () => true,
}

/**
 * Generic access by channel name, together with store, history and ball methods. What a page may
 * reach by name is not decided in this object but in the message functions and the host.
 */
const pageChannel: PageChannel & FloatingBallApi = {
  send: (name, payload) => send(name, payload),
  invoke,
  receive,
  on: (name, callback) => void receive(name, callback),
  removeListener,
  removeAllListeners,
  // The fallback travels to the host with the key instead of being applied here.
  getStoreValue: (key, fallback) => ask('store:get', key, fallback),
  setStoreValue: (key, value) => ask('store:set', key, value),
  deleteStoreValue: (key) => ask('store:delete', key),
  hasStoreValue: (key) => ask('store:has', key),
  getHistory: () => ask('download:history'),
  selectHistoryItem: (item) => ask('history:select-item', item),
  updateSearchTerm: (term) => ask('history:search-term', term),
  ...floatingBall,
}

const aiChat: IndexAiChatBridge = {
  onVisibilityChange(callback) {
    onPush('side-panel:visibility', callback)
    // The returned function clears the whole channel, not just this callback: listeners that
    // pageChannel added for the same name go too.
    return () => removeAllListeners('side-panel:visibility')
  },
}

contextBridge.exposeInMainWorld('browserAPI', browserAPI)
contextBridge.exposeInMainWorld('pageChannel', pageChannel)
contextBridge.exposeInMainWorld('aiChat', aiChat)
exposeRuntime()
exposeConfiguration()
// May hold the page until the host has answered. Without an answer it exposes no appearance
// object, while the objects exposed above remain.
exposeAppearance(listeners)
