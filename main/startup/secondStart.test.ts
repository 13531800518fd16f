/*
 * Replays a second start whose address arrives while there is no window yet, and checks that it is
 * opened once, when the waiting addresses are released.
 */
import { app } from 'electron'
import { expect, test, vi } from 'vitest'
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import type { BrowserManager } from '../tabs/BrowserManager'
import { openWanted } from '../tabs/newWindows'
import { followSecondStarts, openWaitingAddresses } from './secondStart'

vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events')
  return { app: Object.assign(new EventEmitter(), { isPackaged: false, getPath: () => '/nowhere' }) }
})
// Without a factory the accessors return undefined, so at first there is neither a window nor a
// browser manager.
vi.mock('../mainWindow/accessors')
vi.mock('../mainWindow/bringForward', () => ({ showMainWindow: () => {} }))
vi.mock('../tabs/newWindows', () => ({ openWanted: vi.fn(async () => 1) }))

test('an address that comes before the window opens once the first tab is there', () => {
  const tabs = {} as BrowserManager
  followSecondStarts()
  app.emit('second-instance', {}, ['program', 'https://site.test/early'])
  vi.mocked(getBrowserManager).mockReturnValue(tabs)
  vi.mocked(getMainWindow).mockReturnValue({} as Electron.BrowserWindow)
  openWaitingAddresses()
  // The first call emptied the list, so this one must open nothing.
  openWaitingAddresses()
  expect(vi.mocked(openWanted).mock.calls).toEqual([[tabs, 'https://site.test/early']])
})
