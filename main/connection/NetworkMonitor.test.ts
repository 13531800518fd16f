/*
 * Checks how the monitor asks the service and what lost and good answers do to the tabs, in test
 * time that pass moves on. Network, messages and offline cover are fakes, while the monitor and
 * the BrowserManager are real, so a result travels from net.fetch through the monitor into the
 * manager. Each test calls watch first; answers, fails and isSilent then switch the service, and
 * the cover's state, the shown titles and the counted loads tell the outcome.
 */
import type { BrowserWindow } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { safeSendToWebContents } from '../messages'
import { localRouteAddress } from '../pages'
import { BrowserManager } from '../tabs/BrowserManager'
import type { BrowserTab } from '../tabs/BrowserTab'
import { NetworkMonitor } from './NetworkMonitor'

const net = vi.hoisted(() => ({
  fetch: vi.fn<(address: string, options: { signal: AbortSignal }) => Promise<unknown>>(),
  isOnline: vi.fn<() => boolean>(),
}))
const cover = vi.hoisted(() => ({ isShown: false }))
/**
 * An own page outside the tabs; its address is set before each test, as imports aren't ready yet
 * when hoisted code runs.
 */
const settings = vi.hoisted(() => ({ isDestroyed: () => false, mainFrame: { url: '' } }))
vi.mock('electron', () => ({ app: { isPackaged: false }, net, webContents: { getAllWebContents: () => [settings] } }))
vi.mock('../messages')
vi.mock('../log/logger')
vi.mock('../typedTexts', () => ({}))
vi.mock('../windows/createView', () => ({}))
vi.mock('./OfflineCover', () => ({
  OfflineCover: class {
    show = () => void (cover.isShown = true)
    hide = () => void (cover.isShown = false)
  },
}))

const SECOND = 1_000
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * SECOND)

beforeEach(() => {
  vi.useFakeTimers()
  // Node's own doesn't know the time of the test
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((time) => {
    const limit = new AbortController()
    // This is the faked setTimeout, so a question runs out when the test's time passes.
    setTimeout(() => limit.abort(new Error('too late')), time)
    return limit.signal
  })
  cover.isShown = false
  settings.mainFrame.url = localRouteAddress('settings')
  net.isOnline.mockReturnValue(true)
  answers()
})
afterEach(() => {
  vi.useRealTimers()
  vi.restoreAllMocks()
})

/**
 * Even a 500 counts as reachable: the monitor only cares that something answered.
 */
const answers = () => net.fetch.mockReset().mockResolvedValue({ status: 500 })
const fails = () => net.fetch.mockReset().mockRejectedValue(new Error('no network'))
/**
 * Such a question ends only through its abort signal, after the monitor's patience of 3 seconds.
 */
const isSilent = () =>
  net.fetch
    .mockReset()
    .mockImplementation((_address, { signal }) => new Promise((_resolve, reject) => (signal.onabort = reject)))

/** The desk in front, and two sites of which one could not be loaded. */
function watch() {
  const window = { isDestroyed: () => false, setTitle: () => {} }
  const manager = new BrowserManager(window as unknown as BrowserWindow)
  const openTab = (url: string, failure?: BrowserTab['failure']) => {
    const page = { isDestroyed: () => false, on: () => {}, loadURL: vi.fn(async () => {}) }
    manager.tabs.push({ id: manager.tabs.length, url, title: url, failure, page } as unknown as BrowserTab)
    return page
  }
  const pages = [
    openTab(localRouteAddress('desk')),
    openTab('https://cut.test/', 'connection'),
    openTab('https://a.test/'),
  ]
  vi.spyOn(manager, 'getActiveTabId').mockReturnValue(0)
  const activeTab = vi.spyOn(manager, 'getActiveTab').mockReturnValue(manager.tabs[0])
  new NetworkMonitor(manager).startMonitoring()
  return {
    manager,
    activeTab,
    desk: manager.tabs[0]!,
    // Offline is read from the title shown for each tab, in the order desk, cut, a.
    isOffline: () => manager.getShownTabs().map(({ title }) => title === '网络连接中断'),
    getLoads: () => pages.map(({ loadURL }) => loadURL.mock.calls.length),
  }
}

test('one lost call covers nothing; a row of them soon does, until the first answer', async () => {
  watch()
  net.fetch.mockRejectedValueOnce(new Error('changed network'))
  // The question at 10 s is lost and the one at 11 s answered, so the row ends at one of the five
  // lost calls needed.
  for (let second = 0; second < 60; second++) {
    await pass(1)
    expect(cover.isShown).toBe(false)
  }
  // what a page couldn't load meanwhile it loads now
  expect(safeSendToWebContents).toHaveBeenCalledWith(settings, 'network:restored')
  fails()
  // The next regular question comes within 10 s and four more follow a second apart: the fifth
  // loss falls at 14 s at the latest.
  await pass(15)
  expect(cover.isShown).toBe(true)
  const asked = net.fetch.mock.calls.length
  await pass(10)
  expect(net.fetch.mock.calls.length - asked).toBe(10)
  answers()
  await pass(1)
  expect(cover.isShown).toBe(false)
})

test('a question waits for some seconds, and none is asked beside it', async () => {
  watch()
  isSilent()
  await pass(12)
  expect(net.fetch).toHaveBeenCalledOnce()
  // Questions go out at 10, 14, 18, 22 and 26 s, each given up after 3 s, so the fifth is lost at
  // 29 s, before the 32 s reached here.
  await pass(20)
  expect(cover.isShown).toBe(true)
})

test('a page in which keys are pressed is covered once they pause, and not when the service is back by then', async () => {
  const { desk, isOffline } = watch()
  const type = async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      // A fresh key each second keeps this tab from counting as offline, although far more than
      // five calls are lost.
      desk.keyAt = performance.now()
      await pass(1)
      expect([cover.isShown, isOffline()[0]]).toEqual([false, false])
    }
  }
  fails()
  await type(30)
  answers()
  await pass(30)
  expect(cover.isShown).toBe(false)
  fails()
  await type(30)
  // The last key came a second before typing ended, so it lies 4 s back after this step and 7 s
  // after the next. The questions that go on each second update the tabs, which brings the cover
  // after the pause.
  await pass(3)
  expect(cover.isShown).toBe(false)
  await pass(3)
  expect(cover.isShown).toBe(true)
})

test('without the service, sites stay in sight as long as there is a network', async () => {
  const { manager, activeTab, isOffline } = watch()
  fails()
  await pass(15)
  expect(isOffline()).toEqual([true, true, false])
  // No event tells of this switch; the update after the next lost question notices it.
  activeTab.mockReturnValue(manager.tabs[2])
  await pass(1)
  expect(cover.isShown).toBe(false)
  net.isOnline.mockReturnValue(false)
  await pass(1)
  expect([cover.isShown, isOffline()]).toEqual([true, [true, true, true]])
})

test('only pages that could not be loaded are loaded again, and not without end', async () => {
  const { manager, isOffline, getLoads } = watch()
  const [, cut, shop] = manager.tabs
  shop!.failure = 'form' // a visit would show something else
  // The first failure brings the next question forward to 1 s. Its good answer loads the tab
  // again.
  manager.emit('loadFailed', cut!, -106)
  await pass(1)
  expect(isOffline()).toEqual([false, true, false]) // until its page is there
  expect(getLoads()).toEqual([0, 1, 0])
  // This failure comes less than 10 s after that reload, so nothing is hurried: the regular
  // question at 11 s causes the second load.
  manager.emit('loadFailed', cut!, -106)
  await pass(9)
  expect(getLoads()).toEqual([0, 1, 0])
  await pass(9)
  expect(getLoads()).toEqual([0, 2, 0])
})
