/** The window in which the user finds a conversation by its title. The desk page supplies the conversations. */
import { randomUUID } from 'node:crypto'
import type { BrowserWindow, WebContents } from 'electron'
import type { TaskSearchRow } from '../../shared/channels/workbench'
import { getWindowColours } from '../appearance/colours'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { watchIdentity } from '../session/identity'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { openNormalChat } from '../tabs/openRequests'
import { bringToFront, createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { placeBeside } from '../windows/placement'
import { activeDeskPage, deskPage, titleBarPage } from '../workbench/deskPages'
import { hasDeskControls } from '../workbench/titleBarRelays'

/**
 * Milliseconds that the desk page has to supply the list before the request fails.
 */
const LIST_TIMEOUT = 20_000
/** Milliseconds after a sign-in. */
const CALM = 1000
/**
 * Whole numbers from 1 upwards, as number or text: 12 and "12" pass, while 0, "012", -3 and 1.5
 * don't.
 */
const isConversationId = (id: unknown): boolean => /^[1-9]\d*$/.test(String(id))

/**
 * A request that the desk page hasn't answered yet. `desk` is the page that was asked, and only
 * its answer counts.
 */
interface PendingList {
  desk: WebContents
  timer: NodeJS.Timeout
  resolve: (rows: TaskSearchRow[]) => void
  reject: (error: Error) => void
}

/**
 * Rows come from a page and are checked one by one: those without a usable id are left out, and
 * the rest keep their order. An empty title gets the placeholder name.
 */
function readRows(rows: unknown[]): TaskSearchRow[] {
  return rows
    .filter((row): row is TaskSearchRow => typeof row === 'object' && row !== null && 'id' in row)
    .filter(({ id }) => isConversationId(id))
    .map(({ id, title }) => ({ id, title: title ? String(title) : '未命名对话' }))
}

/**
 * Keeps at most one search window, made hidden ahead of time and shown on request. Its page asks
 * for the list, the request goes on to the active desk page under a random id, and the desk's
 * answer settles it by that id. The returned functions undo all of this.
 */
export const installTaskSearch: Feature = (mainWindow, tabs) => {
  let window: BrowserWindow | undefined
  /** The page can be told that it shows. */
  let isListening = false
  /** The user has asked for this window. */
  let isWanted = false
  const pending = new Map<string, PendingList>()
  const isOnSearchRoute = programRoute('task-search')
  // `window` is read at each request, so a window made later is accepted and the page of a closed
  // one no longer is.
  const fromSearch: SenderRule = (request) => isOnSearchRoute(request) && request.sender === window?.webContents
  const fromTitleBar = titleBarPage(tabs)
  const fromDesk = deskPage(tabs)

  // Every request leaves `pending` through here, whether answered, timed out or cancelled. A
  // second call for the same id finds nothing, so each promise is settled once and its timer can't
  // fire afterwards.
  const take = (requestId: string): PendingList | undefined => {
    const list = pending.get(requestId)
    clearTimeout(list?.timer)
    pending.delete(requestId)
    return list
  }

  const handleClosed = (): void => {
    window = undefined
    isListening = isWanted = false
    prepareSoon() // closed by its cross, it is wanted again some time
    // `take` deletes entries during the loop, which a Map allows: the remaining keys are still
    // visited.
    for (const requestId of pending.keys()) take(requestId)?.reject(new Error('task_search_closed'))
  }

  const load = async (): Promise<TaskSearchRow[]> => {
    const desk = activeDeskPage(tabs)
    if (!desk) throw new Error('task_search_unavailable')
    const requestId = randomUUID()
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => take(requestId)?.reject(new Error('task_search_timeout')), LIST_TIMEOUT)
      // Stored before the desk is asked, so that its answer finds the entry.
      pending.set(requestId, { desk, timer, resolve, reject })
      safeSendToWebContents(desk, 'task-search:request', requestId)
    })
  }

  /** The page asks for the first time when it is there, and whenever it shows again. */
  const list = async (): Promise<TaskSearchRow[]> => {
    // The first call doubles as the sign that the page is there. If the user has asked for the
    // window by then, it is shown now, because `open` held back; if not, the list is empty and the
    // desk isn't troubled.
    const isFirst = !isListening
    isListening = true
    if (!isWanted) return []
    if (isFirst && window) bringToFront(window)
    return load()
  }

  const hide = (): void => {
    window?.hide()
    // The window may be hidden while the main one is already gone, and calling a destroyed window
    // throws.
    if (mainWindow.isDestroyed()) return
    mainWindow.show()
    mainWindow.focus()
    tabs.getActiveTab()?.page.focus()
  }

  const openConversation = async (id: number | string) => {
    if (!isConversationId(id)) throw new Error('task_search_denied')
    // Only an explicit false blocks here; a value that was never set lets the conversation open.
    if (mainStore.get('is-answer-loading') || mainStore.get('is-answer-complete') === false) {
      return { success: false, error: '请先停止当前回复，再打开对话' }
    }
    const result = await openNormalChat(tabs, { id })
    // After a failure the window stays, and its page gets the result with the reason.
    if (result.success) hide()
    return result
  }

  /** Hidden: what is typed right behind the shortcut is meant for it, and goes elsewhere until it is there. */
  const prepare = (): BrowserWindow => {
    // While a window exists it is reused, so `handleClosed` must clear the variable before a new
    // one can be made.
    if (window) return window
    window = openSearchWindow(mainWindow)
    window.on('closed', handleClosed)
    return window
  }

  let preparing: NodeJS.Timeout | undefined
  const prepareSoon = (): void => {
    // Each call starts the wait again: calls at 0, 300 and 600 ms make one window at 1600 ms.
    // Session and main window are checked only then, as either may have gone meanwhile.
    clearTimeout(preparing)
    preparing = setTimeout(() => {
      if (mainStore.get('ssoSessionId') && !mainWindow.isDestroyed()) prepare()
    }, CALM)
  }
  afterFirstPage('taskSearch', 1000, prepareSoon)

  const open = (): void => {
    // Placed only at the first request for this window. After that `isWanted` stays true until it
    // closes, so it keeps the position that the user gave it.
    const shown = prepare()
    // the main window may have been moved since this one was made
    if (!isWanted) shown.setBounds(place(mainWindow))
    isWanted = true
    if (!isListening) return // it shows as soon as its page is there
    // The page is there already and won't announce itself again, so it is shown here and told to
    // take the focus.
    bringToFront(shown)
    safeSendToWebContents(shown.webContents, 'task-search:focus')
  }

  // The order matters when these run in turn: destroying the window runs `handleClosed`, which
  // plans a new one, and the next function cancels that.
  return [
    () => window?.destroy(),
    () => clearTimeout(preparing),
    // signing in writes several values, and each ends the window of the session before
    watchIdentity(prepareSoon),
    listen(
      'workbench:search-history',
      (request) => fromTitleBar(request) || fromDesk(request),
      () => {
        // The shortcut does nothing while the desk's controls aren't available.
        if (hasDeskControls(tabs)) open()
      },
    ),
    answer('task-search:list', fromSearch, list, 'task_search_denied'),
    answer('task-search:open', fromSearch, (_request, id) => openConversation(id), 'task_search_denied'),
    answer('task-search:close', fromSearch, hide, 'task_search_denied'),
    listen('task-search:data', fromDesk, ({ sender }, data: unknown) => {
      const { id, rows } = (data ?? {}) as { id?: string; rows?: unknown }
      // An answer is matched by its id and by the page that was asked; from another page it leaves
      // the request waiting.
      const list = id !== undefined && pending.get(id)?.desk === sender ? take(id) : undefined
      // Rows that aren't a list fail the request they belong to. Good rows without a waiting
      // request are an update, passed to the window only from the active desk page.
      if (!Array.isArray(rows)) list?.reject(new Error('task_search_load_failed'))
      else if (list) list.resolve(readRows(rows))
      else if (window && sender === activeDeskPage(tabs))
        safeSendToWebContents(window.webContents, 'task-search:rows', readRows(rows))
    }),
  ]
}

const place = (mainWindow: BrowserWindow) =>
  placeBeside(mainWindow, { width: 800, height: 640 }, { width: 560, height: 420 })

function openSearchWindow(mainWindow: BrowserWindow): BrowserWindow {
  const { background, symbols } = getWindowColours()
  const window = createWindow(
    { title: '搜索历史对话', bridge: 'tab', role: 'task_search', endsWithSession: true, colours: 'theme' },
    {
      ...place(mainWindow),
      parent: mainWindow,
      titleBarStyle: 'hidden',
      trafficLightPosition: { x: 12, y: 12 },
      titleBarOverlay: { color: background, symbolColor: symbols, height: 36 },
    },
  )
  const page = window.webContents
  // Keeps the window on its own route. Loading from the main process doesn't raise this event, so
  // `loadRoute` isn't held up.
  page.on('will-navigate', (event) => event.preventDefault())
  void loadRoute(page, 'task-search')
  return window
}
