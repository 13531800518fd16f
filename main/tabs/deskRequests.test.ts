/*
 * Runs the desk's request handling against a fake page, with the tests calling the handlers that
 * page events would trigger. A request waits in the tab's record until the desk is ready and then
 * shows up in `got`; the last test watches the mocked sender instead.
 */
import type { WebContents, WebContentsView } from 'electron'
import { expect, test, vi } from 'vitest'
import { safeSendToWebContents } from '../messages'
import { localRouteAddress } from '../pages'
import type { BrowserManager } from './BrowserManager'
import { createTabRecord } from './BrowserTab'
import { addForDesk, handleDeskReady, handleLoadStopped, handlePageLeft, openOnDesk } from './deskRequests'
import { navigateLocal } from './navigation'

vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../messages')

/**
 * The hash is that of the desk, but the host isn't ours: going there must count as leaving the
 * desk.
 */
const site = 'https://site.test/#/desk'

/** A tab whose page is told what to do by the test, as the shell would report it; the only one. */
function openTab(url: string) {
  const page = {
    isLoading: false,
    isDestroyed: () => false,
    isCrashed: () => false,
    isLoadingMainFrame: () => page.isLoading,
    loadURL: vi.fn(async () => {}),
  }
  const view = { webContents: page as unknown as WebContents } as WebContentsView
  const tab = createTabRecord({ id: 1, url, title: '', view })
  const manager = {
    getHomeTab: () => tab,
    getTabById: () => tab,
    activateTab: () => {},
  } as unknown as BrowserManager
  const got: string[] = []
  return { tab, manager, page, got, send: (text: string) => () => void got.push(text) }
}

test("another page in the desk's place gives way before it gets anything", async () => {
  const { tab, manager, page, got, send } = openTab(localRouteAddress('history'))
  await openOnDesk(manager, send('conversation'))
  expect(page.loadURL).toHaveBeenCalledWith(localRouteAddress('desk'))
  tab.url = localRouteAddress('desk')
  handlePageLeft(tab, tab.url)
  // The end of the load delivers nothing yet, since `isReady` is still false.
  handleLoadStopped(tab)
  expect(got).toEqual([])
  handleDeskReady(tab)
  // A second announcement must not open the conversation again: the first has emptied the queue.
  handleDeskReady(tab)
  expect(got).toEqual(['conversation'])
})

test('of two conversations asked for while the desk loads the newer opens; files arrive besides', async () => {
  const { tab, manager, page, got, send } = openTab(localRouteAddress('desk'))
  await openOnDesk(manager, send('first'))
  await addForDesk(manager, send('files'))
  await openOnDesk(manager, send('second'))
  handleDeskReady(tab)
  // The pending request goes before the waiters, so 'second', which replaced 'first', overtakes
  // the files that were asked for earlier.
  expect(got).toEqual(['second', 'files'])
  expect(page.loadURL).not.toHaveBeenCalled()
})

test('a desk that is loading again gets the request after the load; a load that changed nothing is no obstacle', async () => {
  const { tab, manager, page, got, send } = openTab(localRouteAddress('desk'))
  handleDeskReady(tab)
  page.isLoading = true
  await openOnDesk(manager, send('conversation'))
  expect(got).toEqual([])
  page.isLoading = false
  // No page was left, so the desk still counts as ready and the end of the load is enough to
  // deliver.
  handleLoadStopped(tab)
  expect(got).toEqual(['conversation'])
})

test('a request is dropped when the user leaves for another page first', async () => {
  const { tab, manager, got, send } = openTab(localRouteAddress('desk'))
  await openOnDesk(manager, send('conversation'))
  handlePageLeft(tab, site)
  // The tab's url still names the desk, so the request would be delivered here if handlePageLeft
  // had kept it.
  handleDeskReady(tab)
  expect(got).toEqual([])
})

test('a desk that listens gets a capability asked for elsewhere, and keeps what was typed there', async () => {
  const { tab, manager, page } = openTab(localRouteAddress('desk'))
  handleDeskReady(tab)
  navigateLocal(manager, 'desk', { buttonsName: 'ai_search' })
  // navigateLocal isn't awaited, so the check repeats until the mocked sender has been called;
  // only the channel is compared.
  await vi.waitFor(() =>
    expect(vi.mocked(safeSendToWebContents).mock.lastCall?.slice(1, 2)).toEqual(['desk:operation']),
  )
  expect(page.loadURL).not.toHaveBeenCalled()
})
