import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { BrowserManager } from '../tabs/BrowserManager'
import type { BrowserTab } from '../tabs/BrowserTab'
import { NetworkMonitor } from './NetworkMonitor'

const ask = vi.hoisted(() => vi.fn<() => Promise<unknown>>())
vi.mock('electron', () => ({
  app: { isPackaged: false },
  net: { fetch: ask },
  webContents: { getAllWebContents: () => [] },
}))
vi.mock('../messages')
vi.mock('../log/logger')
vi.mock('./OfflineCover', () => ({
  OfflineCover: class {
    show(): void {}
    hide(): void {}
  },
}))

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function watch() {
  const openTab = (url: string, failure?: BrowserTab['failure']) => {
    return { url, failure, page: { isDestroyed: () => false, loadURL: vi.fn(async () => {}) } }
  }
  const tabs = [openTab('https://fine.test/'), openTab('https://cut.test/', 'connection'), openTab('https://a.test/')]
  const manager = Object.assign(new EventEmitter(), {
    mainWindow: {},
    tabs,
    isDisconnected: false,
    isOffline: ({ failure }: Pick<BrowserTab, 'failure'>): boolean =>
      manager.isDisconnected || failure === 'connection',
    getActiveTab: () => tabs[0],
    updateTabsOptimized: () => {},
  })
  new NetworkMonitor(manager as unknown as BrowserManager).startMonitoring()
  const isOffline = () => tabs.map((tab) => manager.isOffline(tab))
  const getLoads = () => tabs.map(({ page }) => page.loadURL.mock.calls.length)
  return { manager, tabs, isOffline, getLoads }
}

test('after one tab failed, every tab says so once nobody answers, and only that one is loaded again', async () => {
  const { manager, tabs, isOffline, getLoads } = watch()
  manager.emit('loadFailed', tabs[1], -106)
  expect(isOffline()).toEqual([false, true, false])

  ask.mockRejectedValue(new Error('no network'))
  await vi.advanceTimersByTimeAsync(10_000)
  expect(isOffline()).toEqual([true, true, true])

  ask.mockResolvedValue({ status: 500 })
  await vi.advanceTimersByTimeAsync(30_000)
  expect(isOffline()).toEqual([false, true, false]) // until its page is there
  expect(getLoads()).toEqual([0, 1, 0])
})

test('nobody is asked again while a question is open', async () => {
  ask.mockReset().mockReturnValue(new Promise(() => {}))
  const { isOffline } = watch()
  await vi.advanceTimersByTimeAsync(25_000)
  expect(ask).toHaveBeenCalledOnce()
  expect(isOffline()).toEqual([false, true, false])
})
