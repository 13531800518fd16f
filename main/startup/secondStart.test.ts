import { app } from 'electron'
import { expect, test, vi } from 'vitest'
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import type { BrowserManager } from '../tabs/BrowserManager'
import { followSecondStarts, openWaitingAddresses } from './secondStart'

vi.mock('electron', async () => {
  const { EventEmitter } = await import('node:events')
  return { app: Object.assign(new EventEmitter(), { isPackaged: false, getPath: () => '/nowhere' }) }
})
vi.mock('../mainWindow/accessors')
vi.mock('../mainWindow/bringForward', () => ({ showMainWindow: () => {} }))

test('an address that comes before the window opens once the first tab is there', () => {
  const openActiveTab = vi.fn(async () => 1)
  followSecondStarts()
  app.emit('second-instance', {}, ['program', 'https://site.test/early'])
  vi.mocked(getBrowserManager).mockReturnValue({ openActiveTab } as unknown as BrowserManager)
  vi.mocked(getMainWindow).mockReturnValue({} as Electron.BrowserWindow)
  openWaitingAddresses()
  openWaitingAddresses()
  expect(openActiveTab.mock.calls).toEqual([['https://site.test/early']])
})
