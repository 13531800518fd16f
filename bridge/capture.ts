/** For the view that shows the frozen screen. */
import { contextBridge } from 'electron'
import type { CaptureBridge, PageChannel } from '../shared/bridgeObjects'
import { exposeAppearance } from './appearance'
import { createIpcListenerRegistry } from './listeners'
import { ask, invoke, send } from './messages'
import { exposeConfiguration } from './pageFacts'

/**
 * One registry serves both objects and the appearance, so a callback added through one can be
 * found again by channel name and identity.
 */
const listeners = createIpcListenerRegistry()

/**
 * An ArrayBuffer is viewed in place, while an array of numbers is copied.
 */
const bytesOf = (image: ArrayBuffer | ArrayLike<number> | ''): Uint8Array =>
  image === '' ? new Uint8Array() : new Uint8Array(image)

const screenshots: CaptureBridge = {
  ready: () => send('capture:ready'),
  ok: (image, bounds) => send('capture:copy', bytesOf(image), bounds),
  save: (image, bounds, extra) => send('capture:save', bytesOf(image), bounds, extra),
  ask: (image, bounds, options) => send('capture:ask', bytesOf(image), bounds, options),
  cancel: () => send('capture:cancel'),
  on: (event, callback) => void listeners.add(`capture:${event}`, callback, callback as (...values: unknown[]) => void),
  // Takes away the latest entry with this callback, so one added twice needs two calls.
  off: (event, callback) => listeners.removeListener(`capture:${event}`, callback),
}

const pageChannel: PageChannel = {
  send: (name, payload) => send(name, payload),
  invoke,
  // Answers no remover; the page uses removeListener with the same callback.
  receive: (name, callback) => void listeners.receive(name, callback),
  removeListener: listeners.removeListener,
  getStoreValue: (key, fallback) => ask('store:get', key, fallback),
}

contextBridge.exposeInMainWorld('screenshots', screenshots)
contextBridge.exposeInMainWorld('screenIpc', { send: (name: string, payload: unknown) => send(name, payload) })
contextBridge.exposeInMainWorld('pageChannel', pageChannel)
exposeConfiguration()
exposeAppearance(listeners)
