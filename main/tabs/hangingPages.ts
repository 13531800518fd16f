/** Pages whose scripts never end. They would hold up the tab, and a page in a frame of the desk the whole desk. */
import { once } from 'node:events'
import { setTimeout as wait } from 'node:timers/promises'
import { dialog, type WebContents, type WebFrameMain } from 'electron'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { mayBeAnybodys } from '../network/UrlSecurity'
import { addressOf, isRendererPage } from '../pages'
import { whenDocumentEnds } from '../whenDocumentEnds'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'

/** In milliseconds, after the shell has waited for some seconds already. */
const PATIENCE = 4_000
const SIGN_OF_LIFE = 1_000

/** How long the user then waits before he is asked again. */
const NEXT_QUESTION = 15_000

const asked = new WeakSet<WebContents>()

/**
 * To be called when a tab's page doesn't answer. What the user has typed in a site goes only if he wants it; code that was
 * written as an answer may well have no end.
 */
export async function handleHang(manager: BrowserManager, tab: BrowserTab): Promise<void> {
  const { page } = tab
  if (isRendererPage(page) || mayBeAnybodys(addressOf(page))) return endHang(page)
  if (asked.has(page)) return
  asked.add(page)
  const settled = new AbortController()
  const settle = (): void => settled.abort()
  page.once('responsive', settle)
  const stop = whenDocumentEnds(page, settle)
  const { signal } = settled
  const pause = (time: number): Promise<unknown> => wait(time, undefined, { signal }).catch(() => {})
  for (await pause(PATIENCE); !signal.aborted; await pause(NEXT_QUESTION)) {
    if (!(await mayClose(manager, tab, signal)) || signal.aborted) continue
    manager.closeEndedTab(tab.id)
    // it hears of nothing
    if (!page.isDestroyed()) page.forcefullyCrashRenderer()
    settle()
  }
  asked.delete(page)
  if (page.isDestroyed()) return
  page.off('responsive', settle)
  stop()
}

async function mayClose({ mainWindow }: BrowserManager, tab: BrowserTab, signal: AbortSignal): Promise<boolean> {
  const { response } = await dialog.showMessageBox(mainWindow, {
    type: 'warning',
    message: '这个网页没有响应',
    detail: `${tab.title || new URL(tab.url).host}\n\n关闭后，您在其中填写的内容会丢失。`,
    buttons: ['等待', '关闭页面'],
    defaultId: 0,
    cancelId: 0,
    signal,
  })
  return response === 1
}

/** Ends a page that doesn't answer. A frame ends alone where it has a process of its own. */
export async function endHang(page: WebContents): Promise<void> {
  const comesBack = once(page, 'responsive').then(() => true)
  if (await Promise.race([comesBack, wait(PATIENCE, false)])) return
  if (page.isDestroyed() || page.isCrashed()) return
  const tellPage = (): void => {
    if (!page.isDestroyed() && isRendererPage(page)) safeSendToWebContents(page, 'tab:frames-ended')
  }
  const processes = await findHangingFrames(page)
  logger.warn(`[标签页] 网页没有响应，将被结束: ${page.getURL()}`, processes)
  if (processes.length === 0) {
    // it may live on: what hung was a frame after all
    void comesBack.then(tellPage)
    page.forcefullyCrashRenderer()
    return
  }
  for (const id of processes) endProcess(id)
  tellPage()
}

/** The processes of frames that give no sign of life, the page's own aside. */
async function findHangingFrames({ mainFrame }: WebContents): Promise<number[]> {
  const own = processOf(mainFrame)
  const strangers = mainFrame.framesInSubtree.filter((frame) => ![undefined, own].includes(processOf(frame)))
  const hanging = await Promise.all(
    strangers.map(async (frame) => ((await answers(frame)) ? undefined : processOf(frame))),
  )
  return [...new Set(hanging.filter((id) => id !== undefined))]
}

/** None for a frame that has died. To the system, 0 and less mean whole groups of processes, ours among them. */
function processOf(frame: WebFrameMain): number | undefined {
  try {
    return frame.osProcessId > 0 ? frame.osProcessId : undefined
  } catch {
    return undefined
  }
}

function endProcess(id: number): void {
  try {
    process.kill(id)
  } catch (error) {
    logger.warn(`[标签页] 未能结束进程 ${id}:`, error) // it may have ended by itself meanwhile
  }
}

const answers = (frame: WebFrameMain): Promise<boolean> =>
  Promise.race([
    frame.executeJavaScript('0').then(
      () => true,
      () => true,
    ),
    wait(SIGN_OF_LIFE, false),
  ])

/** The tab of a site whose page has ended stays empty. */
export async function offerReload(manager: BrowserManager, tab: BrowserTab): Promise<void> {
  const { response } = await dialog.showMessageBox(manager.mainWindow, {
    type: 'warning',
    message: '这个网页停止了响应，已经结束',
    detail: tab.title || new URL(tab.url).host,
    buttons: ['重新载入', '关闭页面'],
    defaultId: 0,
    cancelId: 0,
  })
  if (manager.getTabById(tab.id) !== tab) return
  if (response === 0) manager.refreshTab(tab.id)
  else manager.closeEndedTab(tab.id)
}
