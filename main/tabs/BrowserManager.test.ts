/*
 * Floods the tab manager with title changes under a faked clock and counts what the title bar is
 * sent. The tab goes straight into the list, so neither a view nor a page is needed.
 */
import type { BrowserWindow } from 'electron'
import { expect, onTestFinished, test, vi } from 'vitest'
import { safeSendToWebContents } from '../messages'
import { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'

vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../log/logger')
vi.mock('../messages')
vi.mock('../typedTexts', () => ({}))
vi.mock('../windows/createView', () => ({}))

test('a site that changes title and icon without end is told of now and then, at last as it is', () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const manager = new BrowserManager({ isDestroyed: () => false, setTitle: () => {} } as unknown as BrowserWindow)
  manager.tabs.push({ id: 1, url: 'https://site.test/', title: '', favicon: '' } as BrowserTab)
  // The clock stands still for a hundred changes. The first of them starts the 20 ms timer and the
  // others find it running; moving on by 100 ms fires it once, with the newest title. Changes 1 to
  // 100 thus give one message, "100".
  for (let number = 1; number <= 1000; number++) {
    manager.batchUpdateTabInfo(1, { title: `${number}` })
    if (number % 100 === 0) vi.advanceTimersByTime(100)
  }
  const told = vi.mocked(safeSendToWebContents).mock.calls.map(([, , tabs]) => (tabs as { title: string }[])[0]!.title)
  expect(told).toEqual(['100', '200', '300', '400', '500', '600', '700', '800', '900', '1000'])
})
