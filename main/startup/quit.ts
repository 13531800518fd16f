import { app, BrowserWindow, type Event } from 'electron'
import { logger } from '../log/logger'
import { logMemoryUsage } from '../log/memory'
import { isMac } from '../platform'
import { reportApplicationEvent } from './applicationEvents'
import { endsWithin } from './endsWithin'

const flushLimit = 1500 // milliseconds

let state: 'running' | 'flushing' | 'ending' | 'ended' = 'running'

const endings = new Set<() => void>()

/** Has the function called once the application ends. */
export const onQuit = (end: () => void): void => void endings.add(end)

/** Whether windows may really close. */
export const isEnding = (): boolean => state === 'ending' || state === 'ended'

/**
 * Ends the application in two passes: the first quit request is held back while `flush` sends what is left, for 1.5
 * seconds at most, then the second one releases everything.
 */
export function installQuitSequence(flush: () => Promise<void>): void {
  app.on('before-quit', (event) => handleBeforeQuit(event, flush))
  app.on('window-all-closed', () => {
    if (!isMac) app.quit()
  })
}

function handleBeforeQuit(event: Event, flush: () => Promise<void>): void {
  if (state === 'ended') return
  if (state === 'ending') {
    state = 'ended'
    release()
    return
  }
  event.preventDefault()
  if (state === 'flushing') return
  state = 'flushing'
  void endsWithin(flushLimit, flush())
    .catch((error: unknown) => logger.warn('[应用] 统计数据未能发送:', error))
    .then(() => {
      state = 'ending'
      app.quit()
    })
}

function release(): void {
  logger.info('[应用] 开始退出清理流程')
  logMemoryUsage('应用退出前')
  // before the tabs go, or nobody is left to report it
  if (!isMac) attempt(() => reportApplicationEvent('APP_EXIT_SUCCESS'))
  for (const end of endings) attempt(end)
  if (isMac) {
    app.dock?.hide()
    app.exit(0)
    return
  }
  for (const window of BrowserWindow.getAllWindows()) attempt(() => window.destroy())
}

/** One failure must not keep the application from ending. */
function attempt(step: () => void): void {
  try {
    step()
  } catch (error) {
    logger.warn('[应用] 退出清理失败:', error)
  }
}
