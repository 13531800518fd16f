/** The window in which the user finds a conversation by its title. The desk page supplies the conversations. */
import { randomUUID } from 'node:crypto'
import { BrowserWindow, type WebContents } from 'electron'
import type { TaskSearchRow } from '../../shared/channels/workbench'
import { getWindowColours } from '../appearance/appearance'
import { logger } from '../log/logger'
import { answer, listen, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { pageProgramFile } from '../pages'
import { registerStatisticsSurface } from '../statistics'
import { mainStore } from '../store/mainStore'
import type { BrowserManager } from '../tabs/BrowserManager'
import { activeDeskPage, deskPage, firstDeskTabId } from '../workbench/deskPages'
import { sandboxedPage } from '../windows/pagePreferences'
import { placeBeside } from '../windows/placement'

const LIST_TIMEOUT = 20_000
const isConversationId = (id: unknown): boolean => /^[1-9]\d*$/.test(String(id))

interface PendingList {
  desk: WebContents
  timer: NodeJS.Timeout
  resolve: (rows: TaskSearchRow[]) => void
  reject: (error: Error) => void
}

function readRows(rows: unknown[]): TaskSearchRow[] {
  return rows
    .filter((row): row is TaskSearchRow => typeof row === 'object' && row !== null && 'id' in row)
    .filter(({ id }) => isConversationId(id))
    .map(({ id, title }) => ({ id, title: title ? String(title) : '未命名对话' }))
}

export function setupTaskSearchWindow(
  mainWindow: BrowserWindow,
  tabs: BrowserManager,
): { open: () => void; dispose: () => void } {
  let window: BrowserWindow | undefined
  const pending = new Map<string, PendingList>()
  const isOnSearchRoute = programRoute('task-search')
  const fromSearch: SenderRule = (request) => isOnSearchRoute(request) && request.sender === window?.webContents

  const take = (requestId: string): PendingList | undefined => {
    const list = pending.get(requestId)
    clearTimeout(list?.timer)
    pending.delete(requestId)
    return list
  }

  const closeAll = (): void => {
    for (const requestId of pending.keys()) take(requestId)?.reject(new Error('task_search_closed'))
    const closing = window
    window = undefined
    if (closing && !closing.isDestroyed()) closing.destroy()
  }

  const list = (): Promise<TaskSearchRow[]> => {
    const desk = activeDeskPage(tabs)
    if (!desk) throw new Error('task_search_unavailable')
    const requestId = randomUUID()
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => take(requestId)?.reject(new Error('task_search_timeout')), LIST_TIMEOUT)
      pending.set(requestId, { desk, timer, resolve, reject })
      safeSendToWebContents(desk, 'task-search:request', requestId)
    })
  }

  const hide = (): void => {
    window?.hide()
    if (mainWindow.isDestroyed()) return
    mainWindow.show()
    mainWindow.focus()
    tabs.getActiveTab()?.view.webContents.focus()
  }

  const openConversation = async (id: number | string) => {
    if (!isConversationId(id)) throw new Error('task_search_denied')
    if (mainStore.get('is-answer-loading') || mainStore.get('is-answer-complete') === false) {
      return { success: false, error: '请先停止当前回复，再打开对话' }
    }
    const tabId = firstDeskTabId(tabs)
    if (tabId === undefined) return { success: false, error: '工作台尚未准备好，请重试' }
    tabs.activateTab(tabId)
    const result = await tabs.openNormalChat({ id })
    if (result.success) hide()
    return result
  }

  const open = (): void => {
    if (!window) {
      const opened = createWindow(mainWindow)
      opened.on('closed', () => opened === window && closeAll())
      window = opened
      return
    }
    if (window.isMinimized()) window.restore()
    window.show()
    window.focus()
    safeSendToWebContents(window.webContents, 'task-search:focus')
  }

  const undo = [
    mainStore.watch('ssoSessionId', closeAll),
    mainStore.watch('account_id', closeAll),
    answer('task-search:list', fromSearch, list, 'task_search_denied'),
    answer('task-search:open', fromSearch, (_request, id) => openConversation(id), 'task_search_denied'),
    answer('task-search:close', fromSearch, hide, 'task_search_denied'),
    listen('task-search:data', deskPage(tabs), ({ sender }, data: unknown) => {
      const { id, rows } = (data ?? {}) as { id?: string; rows?: unknown }
      if (id === undefined || pending.get(id)?.desk !== sender) return
      const list = take(id)
      if (Array.isArray(rows)) list?.resolve(readRows(rows))
      else list?.reject(new Error('task_search_load_failed'))
    }),
  ]
  return {
    open,
    dispose: () => {
      for (const end of undo) end()
      closeAll()
    },
  }
}

function createWindow(mainWindow: BrowserWindow): BrowserWindow {
  const { background, symbols } = getWindowColours()
  const window = new BrowserWindow({
    ...placeBeside(mainWindow, { width: 800, height: 640 }, { width: 560, height: 420 }),
    parent: mainWindow,
    title: '搜索历史对话 · BranticOndrel',
    show: false,
    backgroundColor: background,
    autoHideMenuBar: true,
    titleBarStyle: 'hidden',
    trafficLightPosition: { x: 12, y: 12 },
    titleBarOverlay: { color: background, symbolColor: symbols, height: 36 },
    webPreferences: sandboxedPage(),
  })
  const page = window.webContents
  registerStatisticsSurface(page, 'task_search', window)
  page.setWindowOpenHandler(() => ({ action: 'deny' }))
  page.on('will-navigate', (event) => event.preventDefault())
  window.on('page-title-updated', (event) => event.preventDefault())
  window.once('ready-to-show', () => {
    window.show()
    window.focus()
  })
  window
    .loadFile(pageProgramFile, { hash: '/task-search' })
    .catch((error: unknown) => logger.error('Failed to load the task search:', error))
  return window
}
