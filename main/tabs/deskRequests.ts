/**
 * Brings the desk forward and hands it requests. A page that still loads would miss them, so they wait until it announces
 * that it listens; of several that open something, only the newest counts.
 */
import { once } from 'node:events'
import { setTimeout } from 'node:timers/promises'
import type { WebContents, WebContentsView } from 'electron'
import { logger } from '../log/logger'
import { addressOf, isRendererPage, localRouteAddress, ownRouteOf } from '../pages'
import type { BrowserManager } from './BrowserManager'
import { type BrowserTab, type DeskMessage, isDesk } from './BrowserTab'
import { errorText } from './errorText'
import { markAsProgrammaticNavigation } from './navigationState'
import { isDeskAddress } from './routes'

const READY_TIMEOUT = 10_000

function deliver({ desk, page }: BrowserTab): void {
  const messages = [...(desk.pending ? [desk.pending.send] : []), ...desk.waiters]
  desk.pending = undefined
  desk.waiters = []
  for (const send of messages) send(page)
}

function deliverIfReady(tab: BrowserTab): void {
  const { page } = tab
  // a desk that is about to be replaced would take the request along
  const listens = tab.desk.isReady && !tab.move && !page.isDestroyed() && !page.isLoadingMainFrame()
  if (listens && isDeskAddress(tab.url)) deliver(tab)
}

export function handleDeskReady(tab: BrowserTab): void {
  tab.desk.isReady = true
  if (isDeskAddress(tab.url)) deliver(tab)
}

/** To be called when a load has ended, one that left the old page in place included. */
export const handleLoadStopped = deliverIfReady

/** To be called when the tab's page was replaced, or has moved on to another route of the page program. */
export function handlePageLeft({ desk, move }: BrowserTab, address: string): void {
  desk.isReady = false
  // while the host loads the desk, an earlier navigation may still be reported
  if (isDeskAddress(address) || (move && isDeskAddress(move.address))) return
  if (!desk.pending?.survivesNavigation) desk.pending = undefined
}

/** Whether the tab shows or loads exactly the desk. */
export const showsDesk = (tab: BrowserTab): boolean => isDesk(tab) && !tab.page.isCrashed()

/** Moves a tab. Address and title follow when the new page is there. */
export async function loadInTab(tab: BrowserTab, address: string): Promise<void> {
  const move = { address }
  tab.move = move
  try {
    await tab.page.loadURL(address)
  } finally {
    if (tab.move === move) tab.move = undefined
    deliverIfReady(tab)
  }
}

/** To be called when the tab has arrived at an address. */
export function endMove(tab: BrowserTab, address: string): void {
  if (tab.move?.address === address) tab.move = undefined
}

/** Throws when the load fails, or when the user goes elsewhere before it ends. */
async function loadDesk(tab: BrowserTab): Promise<void> {
  markAsProgrammaticNavigation(tab)
  const { page } = tab
  try {
    await loadInTab(tab, localRouteAddress('desk'))
  } catch (error) {
    // a load that overtakes another may be reported as failed though it goes on
    await endOfLoad(page)
    if (page.isDestroyed() || !isDeskAddress(addressOf(page))) {
      throw new Error(`Load failed: ${errorText(error)}`, { cause: error })
    }
  }
}

async function endOfLoad(page: WebContents): Promise<void> {
  if (page.isDestroyed() || !page.isLoadingMainFrame()) return
  await Promise.race([once(page, 'did-stop-loading'), once(page, 'destroyed')])
}

/**
 * Every road to the desk begins here: what was in front stays in its own tab. Only another page of ours that stands in
 * the desk's place gives way.
 */
async function findDesk(manager: BrowserManager): Promise<BrowserTab> {
  const home = manager.getHomeTab()
  const id = home && ownRouteOf(home.url) !== null ? home.id : await manager.createTab(null, 'desk')
  manager.activateTab(id)
  return manager.getTabById(id)!
}

async function showDesk(tab: BrowserTab): Promise<void> {
  if (!showsDesk(tab)) await loadDesk(tab)
  deliverIfReady(tab)
}

/** Sends the message at once or when the desk is ready. Without one the desk only comes forward. */
export async function openOnDesk(manager: BrowserManager, send?: DeskMessage): Promise<void> {
  const tab = await findDesk(manager)
  if (send) tab.desk.pending = { send, survivesNavigation: false }
  await showDesk(tab)
}

/** Like `openOnDesk`, beside whatever else waits for the desk. */
export async function addForDesk(manager: BrowserManager, send: DeskMessage): Promise<void> {
  const tab = await findDesk(manager)
  tab.desk.waiters.push(send)
  await showDesk(tab)
}

/** Loads the desk anew, whatever was to be opened there. */
export async function reloadDesk(manager: BrowserManager): Promise<void> {
  const tab = await findDesk(manager)
  tab.desk.pending = undefined
  // while the desk is on its way, another page still stands there
  if (!showsDesk(tab) || tab.move) await loadDesk(tab)
  else if (isRendererPage(tab.page)) tab.page.reload()
}

/** The desk's view once it listens, at the latest after ten seconds; none when the user went elsewhere. */
export async function ensureDeskAndGetActiveView(manager: BrowserManager): Promise<WebContentsView | undefined> {
  const listens = new Promise<void>((resolve, reject) => {
    addForDesk(manager, () => resolve()).catch(reject)
  })
  try {
    await Promise.race([listens, setTimeout(READY_TIMEOUT)])
  } catch (error) {
    logger.warn('ensureDeskAndGetActiveView:', error)
  }
  const tab = manager.getHomeTab()
  return tab && showsDesk(tab) ? tab.view : undefined
}
