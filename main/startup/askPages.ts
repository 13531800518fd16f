/**
 * Pages with unsaved input may refuse to be left, and the shell asks a page only while it closes it. When the application
 * or a session ends, all are asked before the first one goes: whoever stays finds everything as it was.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { BrowserWindow, dialog, type WebContents, webContents, type WebFrameMain } from 'electron'
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import { addressOf, isRendererPage } from '../pages'
import { LEAVE, LEAVING_QUESTION } from '../windows/askBeforeLeaving'
import { bringToFront } from '../windows/createWindow'
import { endsWithin } from './endsWithin'

/** In milliseconds. A page that hangs holds nobody up. */
const PATIENCE = 1000
/** Pages of ours save what they can when they are asked. Those that hold nothing any more after that time may go. */
const SAVING_TIME = 800
const SAVING_STEP = 100

/** As browsers do it: a page in which nobody has done anything can't hold the user. */
const ASK = `(() => {
  const event = document.createEvent('BeforeUnloadEvent')
  event.initEvent('beforeunload', false, true)
  window.dispatchEvent(event)
  return navigator.userActivation.hasBeenActive && (event.defaultPrevented || event.returnValue !== '')
})()`

export const mayQuit = (): Promise<boolean> =>
  mayLeave(
    webContents.getAllWebContents().filter((page) => addressOf(page) !== ''),
    '退出Ondrel',
  )

/** @param purpose what the user is about to do */
export async function mayLeave(pages: WebContents[], purpose: string): Promise<boolean> {
  const answers = await Promise.all(pages.map(async (page) => ({ page, isHeld: await staysHeld(page) })))
  for (const { page, isHeld } of answers) {
    if (isHeld && !page.isDestroyed() && !(await askUser(page, purpose))) return false
  }
  return true
}

async function staysHeld(page: WebContents): Promise<boolean> {
  for (const end = performance.now() + SAVING_TIME; await isHeld(page); await wait(SAVING_STEP))
    if (!isRendererPage(page) || performance.now() > end) return true
  return false
}

async function isHeld(page: WebContents): Promise<boolean> {
  if (addressOf(page) === '') return false
  let isHeldByAny = false
  const ask = async (frame: WebFrameMain): Promise<void> => {
    // a frame may go at any time
    if ((await frame.executeJavaScript(ASK).catch(() => false)) === true) isHeldByAny = true
  }
  await endsWithin(PATIENCE, Promise.all(page.mainFrame.framesInSubtree.map(ask)))
  return isHeldByAny
}

/** The user sees what the question is about. */
async function askUser(page: WebContents, purpose: string): Promise<boolean> {
  const tabs = getBrowserManager()
  const tab = tabs?.getTabByWebContentsId(page.id)
  if (tab) tabs?.activateTab(tab.id)
  const window = (tab ? undefined : BrowserWindow.fromWebContents(page)) ?? getMainWindow()
  const question = { ...LEAVING_QUESTION, title: purpose, message: `要离开这个页面，${purpose}吗？` }
  if (window) bringToFront(window)
  const { response } = await (window ? dialog.showMessageBox(window, question) : dialog.showMessageBox(question))
  return response === LEAVE
}
