/** For tabs, the side panel and the windows that may show outside sites: what a page may do depends on its address. */
import { contextBridge } from 'electron'
import type { AiChatBridge, DownloadApi, PageChannel, StatisticsBridge, TabApi } from '../shared/bridgeObjects'
import type { Answer, Arguments, Requests } from '../shared/channels'
import { isPageProgram } from '../shared/pageProgram'
import { mayUse } from './access'
import { exposeAppearance } from './appearance'
import { createIpcListenerRegistry } from './listeners'
import * as messages from './messages'
import { pageConfiguration, pageProgramUrl } from './pageArguments'
import { exposeConfiguration, exposeRuntime } from './pageFacts'
import { isInternalPageLocation } from './pageLocation'
import { installZoomOverlay } from './zoomOverlay'

// a site that has opened this window could go on to lead it elsewhere, or close it
if (isPageProgram(location.href, pageProgramUrl)) window.opener = null

/**
 * Put together once from the process arguments. Without a configuration the host list is empty, so
 * no https page counts as an own page, while ondrel: pages still do.
 */
const ownPages = { pageProgramUrl, webHosts: pageConfiguration?.webHosts ?? [] }
/** Read at every call: one document can change its address. */
const isOwnPage = (): boolean => isInternalPageLocation(location.href, ownPages)

/**
 * A refused message is dropped without a word, since a send has no answer that could carry an
 * error. A page that needs to know of the refusal has to use invoke.
 */
function send(name: string, ...values: unknown[]): void {
  if (mayUse('send', name, location.href, isOwnPage())) messages.send(name, ...values)
}

/**
 * Being async, it turns a refusal into a rejected promise, so a page handles it like an error from
 * the host. The address is judged at the moment of the call, not again when the answer comes.
 */
async function invoke(name: string, ...values: unknown[]): Promise<unknown> {
  if (!mayUse('invoke', name, location.href, isOwnPage())) {
    throw new Error(`Access denied: Channel "${name}" is not allowed for external pages`)
  }
  return messages.invoke(name, ...values)
}

/**
 * Runs through the invoke above, so it is subject to mayUse. The ask of messages.ts goes straight
 * to the host, and a method that uses it needs a reason or a check of its own.
 */
const ask = <K extends keyof Requests>(name: K, ...values: Arguments<Requests[K]>) =>
  invoke(name, ...values) as Promise<Answer<Requests[K]>>

/**
 * Throws at once, so it belongs at the start of an async method, where the throw becomes a
 * rejection and nothing has been asked yet.
 */
function refuseOutsidePages(operation: string): void {
  if (!isOwnPage()) throw new Error(`Access denied: ${operation} is not allowed for external pages`)
}

const listeners = createIpcListenerRegistry()
/**
 * Taken out as plain functions because the objects below hand them on, and they are then called
 * without the registry in front.
 */
const { receive, once, removeListener, removeAllListeners, onPush } = listeners

const tabAPI: TabApi = {
  getTabId: () => ask('tab:own-id'),
  // Only a missing address becomes null; an empty string goes to the host as it is.
  createTab: (url) => ask('tab:create', url ?? null),
  createTabHash: (route, message) => ask('tab:create-route', route ?? null, message ?? null),
  getTabs: () => ask('tab:list'),
  activateTab: (tabId) => ask('tab:activate', tabId),
  navigate: (tabId, url) => ask('navigate:address', tabId, url),
  sendToMain: (name, payload) => send(name, payload),
  invoke,
  receive,
  removeListener,
}

const downloadAPI: DownloadApi = {
  saveArtifact: (url, name) => ask('download:save-artifact', { url, name }),
  getDownloads: () => ask('download:list'),
  getHistory: () => ask('download:history'),
  clearHistory: () => ask('download:clear-history'),
  openFolder: (id) => ask('download:open-folder', id),
  openFile: (id) => ask('download:open-file', id),
  cancel: (id) => ask('download:cancel', id),
  showNotification: (notification) => ask('notification:show', notification),
  checkFileExists: (id) => ask('download:file-exists', id),
  copyLink: (text) => ask('download:copy-link', text),
}

const pageChannel: PageChannel = {
  send,
  invoke,
  receive,
  once,
  removeListener,
  removeAllListeners,
  // Asks the host directly, past mayUse, so the line with refuseOutsidePages is the only check on
  // this side and must stay before the request.
  async getStoreValue(key, fallback) {
    refuseOutsidePages('getStoreValue')
    return messages.ask('store:get', key, fallback)
  },
  async setStoreValue(key, value) {
    refuseOutsidePages('setStoreValue')
    return messages.ask('store:set', key, value)
  },
  selectHistoryItem: (item) => ask('history:select-item', item),
}

const aiChat: AiChatBridge = {
  // The spelling is part of what pages call. Changing it here alone would break them and the
  // shared type.
  toogleAiChat: () => ask('side-panel:toggle'),
  setAiChatWidth: (width) => ask('side-panel:width', width),
  onVisibilityChange: (callback) => onPush('side-panel:visibility', callback),
  getCurrentTabUrlTitle: () => ask('tab:current'),
}

/** Open to every page: the host answers only those that it knows. */
const statistics: StatisticsBridge = {
  context: () => messages.ask('statistics:context'),
  // The page passes separate values, while the channel takes one object, so the names in the
  // braces have to match the channel's type.
  track: (generation, name, properties, requestHandle) =>
    messages.ask('statistics:track', { generation, name, properties, requestHandle }),
  chatDecision: (generation, chatKey) => messages.ask('statistics:chat-decision', { generation, chatKey }),
  pageView: (generation, navigationId, pageKey) =>
    messages.ask('statistics:page-view', { generation, navigationId, pageKey }),
  interaction: (generation) => messages.ask('statistics:interaction', { generation }),
}

// These objects go to every page whatever its address. The address can change while the document
// lives, so the limits sit inside the calls and not around the exposing.
contextBridge.exposeInMainWorld('tabAPI', tabAPI)
contextBridge.exposeInMainWorld('downloadAPI', downloadAPI)
contextBridge.exposeInMainWorld('pageChannel', pageChannel)
contextBridge.exposeInMainWorld('aiChat', aiChat)
contextBridge.exposeInMainWorld('rerovuZuzutopStatistics', statistics)
exposeRuntime()
// Does nothing unless the document is the page program and a configuration was passed.
exposeConfiguration()
exposeAppearance(listeners)
installZoomOverlay()
