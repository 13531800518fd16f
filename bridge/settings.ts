/** For the settings panel and the history panel. */
import { contextBridge } from 'electron'
import type { PageChannel, SettingsTabApi } from '../shared/bridgeObjects'
import { exposeAppearance } from './appearance'
import { createIpcListenerRegistry } from './listeners'
import { ask, invoke, send } from './messages'
import { exposeConfiguration } from './pageFacts'

/**
 * One registry serves both the page channel and the appearance object below, so the two share
 * whatever it keeps about callbacks.
 */
const listeners = createIpcListenerRegistry()

const tabAPI: SettingsTabApi = {
  // An empty address counts as none here: '' and undefined both reach the host as null. In tab.ts
  // the same call uses ?? and passes '' on unchanged.
  createTab: (url) => ask('tab:create', url || null),
  createTabHash: (route, message) => ask('tab:create-route', route || null, message || null),
  getTabs: () => ask('tab:list'),
  activateTab: (tabId) => ask('tab:activate', tabId),
  navigate: (tabId, url) => ask('navigate:address', tabId, url),
}

const pageChannel: PageChannel = {
  send: (name, payload) => send(name, payload),
  invoke,
  // The void keeps the registry's return value from the page, which gets undefined.
  receive: (name, callback) => void listeners.receive(name, callback),
  removeListener: listeners.removeListener,
  removeAllListeners: listeners.removeAllListeners,
  getStoreValue: (key, fallback) => ask('store:get', key, fallback),
  setStoreValue: (key, value) => ask('store:set', key, value),
}

contextBridge.exposeInMainWorld('tabAPI', tabAPI)
contextBridge.exposeInMainWorld('pageChannel', pageChannel)
exposeConfiguration()
exposeAppearance(listeners)
