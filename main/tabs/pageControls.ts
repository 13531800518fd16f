/** What the user does with the page that lies over the desk or waits behind it, by the title bar's buttons and by keys. */
import type { Input, NavigationHistory, WebContents } from 'electron'
import type { TabResult } from '../../shared/channels/tabs'
import { isMac } from '../platform'
import { isRecording } from '../shortcuts/recording'
import type { BrowserManager } from './BrowserManager'
import type { BrowserTab } from './BrowserTab'
import { notifyNavigationStateChanged } from './navigationState'
import { isClosablePage } from './routes'

/** Whether the offline page lies over a page that is there, with all that was typed in it. */
const isCovered = (manager: BrowserManager, tab: BrowserTab): boolean => !tab.failure && manager.isOffline(tab)

/** None for a covered page: the user would leave what he doesn't see. */
export function historyOf(manager: BrowserManager, tabId: number): NavigationHistory | undefined {
  const tab = manager.getTabById(tabId)
  return tab && !isCovered(manager, tab) ? tab.page.navigationHistory : undefined
}

/** Moves one step where the page's own history has one. */
export function stepInHistory(manager: BrowserManager, tabId: number, direction: 'Back' | 'Forward'): TabResult {
  const history = historyOf(manager, tabId)
  if (!history?.[`canGo${direction}`]()) return { success: false }
  history[`go${direction}`]()
  setTimeout(() => notifyNavigationStateChanged(manager, tabId), 100)
  return { success: true }
}

/** Answers whether there was such a page. It may hold unsaved input and stay; its tab goes when the page is gone. */
export function closePage(manager: BrowserManager): boolean {
  const tab = manager.getActiveTab()
  if (!tab || !isClosablePage(tab.url)) return false
  tab.page.close({ waitForBeforeUnload: true })
  return true
}

/** Answers whether one waits behind the desk. */
function returnToPage(manager: BrowserManager): boolean {
  const page = manager.getWaitingPage()
  if (page) manager.activateTab(page.id)
  return page !== undefined
}

/** On a covered page the user means the connection, and a form that got no answer isn't sent again unasked. */
export function refreshSeen(manager: BrowserManager, tabId: number): TabResult {
  const tab = manager.getTabById(tabId)
  if (tab?.failure === 'form') return stepInHistory(manager, tabId, 'Back')
  if (!tab || !isCovered(manager, tab)) return manager.refreshTab(tabId)
  manager.emit('connectionWanted')
  return { success: true }
}

const goBack = (manager: BrowserManager, tabId: number) => stepInHistory(manager, tabId, 'Back')
const goForward = (manager: BrowserManager, tabId: number) => stepInHistory(manager, tabId, 'Forward')

/** As in the browsers of each system. On macOS the arrows with a modifier move the text cursor. */
const KEYS: Record<string, (manager: BrowserManager, tabId: number) => unknown> = isMac
  ? { 'meta+w': closePage, 'meta+r': refreshSeen, 'meta+[': goBack, 'meta+]': goForward }
  : {
      'control+w': closePage,
      'control+r': refreshSeen,
      f5: refreshSeen,
      'alt+arrowleft': goBack,
      'alt+arrowright': goForward,
    }

const nameOf = ({ control, meta, alt, shift, key }: Input): string =>
  [control && 'control', meta && 'meta', alt && 'alt', shift && 'shift', key.toLowerCase()].filter(Boolean).join('+')

/** To be called for each page of the main window: any of them may have the focus while a page lies over the desk. */
export function followPageKeys(manager: BrowserManager, page: WebContents): void {
  page.on('before-input-event', (event, input) => {
    if (input.type !== 'keyDown') return
    const name = nameOf(input)
    if (name === 'f6') manager.emit('focusNext', page)
    if (isRecording(page)) return
    const act = KEYS[name]
    const tab = manager.getActiveTab()
    if (!act || !tab) return
    if (isClosablePage(tab.url)) void act(manager, tab.id)
    else if (act !== goBack || !returnToPage(manager)) return
    event.preventDefault()
  })
}
