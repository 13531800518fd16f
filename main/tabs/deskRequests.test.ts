import type { WebContents } from 'electron'
import { expect, test, vi } from 'vitest'
import type { BrowserManager } from './BrowserManager'
import { addForDesk, handleDeskReady, handleLoadStopped, handlePageLeft, openOnDesk } from './deskRequests'
import { localRouteAddress } from './routes'
import { type BrowserTab, TabStateManager } from './TabStateManager'

vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../messages')

const site = 'https://site.test/#/desk'

/** A tab whose page is told what to do by the test, as the shell would report it. */
function openTab(url: string) {
  const tabStateManager = new TabStateManager()
  const page = {
    isLoading: false,
    isDestroyed: () => false,
    isCrashed: () => false,
    isLoadingMainFrame: () => page.isLoading,
    loadURL: vi.fn(async () => {}),
  }
  const tab = { id: 1, url, view: { webContents: page as unknown as WebContents } } as BrowserTab
  const manager = {
    tabStateManager,
    navigationManager: { getTabNavigationHistory: () => ({}) },
    batchUpdateTabInfo: (_id: number, changes: Partial<BrowserTab>) => Object.assign(tab, changes),
  } as unknown as BrowserManager
  const got: string[] = []
  return { manager, tab, page, got, send: (text: string) => () => void got.push(text) }
}

test('a site with the hash of the desk is replaced by the desk before it gets anything', async () => {
  const { manager, tab, page, got, send } = openTab(site)
  await openOnDesk(manager, tab, send('conversation'))
  expect(page.loadURL).toHaveBeenCalledWith(localRouteAddress('desk'))
  handlePageLeft(manager, tab.id, tab.url)
  handleLoadStopped(manager, tab)
  expect(got).toEqual([])
  handleDeskReady(manager, tab)
  handleDeskReady(manager, tab)
  expect(got).toEqual(['conversation'])
})

test('of two conversations asked for while the desk loads the newer opens; files arrive besides', async () => {
  const { manager, tab, page, got, send } = openTab(localRouteAddress('desk'))
  await openOnDesk(manager, tab, send('first'))
  await addForDesk(manager, tab, send('files'))
  await openOnDesk(manager, tab, send('second'))
  handleDeskReady(manager, tab)
  expect(got).toEqual(['second', 'files'])
  expect(page.loadURL).not.toHaveBeenCalled()
})

test('a desk that is loading again gets the request after the load; a load that changed nothing is no obstacle', async () => {
  const { manager, tab, page, got, send } = openTab(localRouteAddress('desk'))
  handleDeskReady(manager, tab)
  page.isLoading = true
  await openOnDesk(manager, tab, send('conversation'))
  expect(got).toEqual([])
  page.isLoading = false
  handleLoadStopped(manager, tab)
  expect(got).toEqual(['conversation'])
})

test('a request is dropped when the user leaves for another page first', async () => {
  const { manager, tab, got, send } = openTab(localRouteAddress('desk'))
  await openOnDesk(manager, tab, send('conversation'))
  handlePageLeft(manager, tab.id, site)
  handleDeskReady(manager, tab)
  expect(got).toEqual([])
})
