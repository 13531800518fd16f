import { app, BrowserWindow, type Event, powerMonitor, session } from 'electron'
import { logger } from '../log/logger'
import { logMemoryUsage } from '../log/memory'
import { isMac } from '../platform'
import { reportApplicationEvent } from './applicationEvents'
import { endsWithin } from './endsWithin'

const flushLimit = 1500 // milliseconds

/** Saves or sends what is left. */
type Flush = () => Promise<void>

let flushes: Flush[] = []
let state: 'running' | 'asking' | 'flushing' | 'ending' | 'ended' = 'running'

const endings = new Set<() => void>()

/** Has the function called once the application ends. */
export const onQuit = (end: () => void): void => void endings.add(end)

/** Each may keep the application, after asking the user. */
const questions = new Set<() => Promise<boolean>>()

/** Has the function asked before the application ends; it answers whether that may be. The returned function undoes it. */
export function askBeforeQuit(mayQuit: () => Promise<boolean>): () => void {
  questions.add(mayQuit)
  return () => void questions.delete(mayQuit)
}

/** Whether windows may really close. */
export const isEnding = (): boolean => state === 'ending' || state === 'ended'

/**
 * Ends the application in two passes: the first quit request is held back while the user is asked, where there is a
 * reason, and the flushes run side by side, for 1.5 seconds at most; then the second one releases everything.
 */
export function installQuitSequence(wanted: Flush[]): void {
  flushes = wanted
  app.on('before-quit', handleBeforeQuit)
  // until then the shell takes the signals itself, and quits as if the user had asked for it
  void app.whenReady().then(followSystem)
  app.on('window-all-closed', () => {
    if (!isMac) app.quit()
  })
}

/** Ctrl+C in the terminal and the end of the user's session wait for no answer: what is left is written at once. */
function followSystem(): void {
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, endUnasked)
  if (process.platform === 'win32')
    app.on('browser-window-created', (_event, window) => window.on('session-end', endUnasked))
  else powerMonitor.on('shutdown', endUnasked)
}

/** For who has asked (`mayEnd`), and for who won't wait. */
export function endUnasked(): void {
  if (state === 'running' || state === 'asking') void flushAndEnd()
}

function handleBeforeQuit(event: Event): void {
  if (state === 'ended') return
  if (state === 'ending') {
    state = 'ended'
    release()
    return
  }
  event.preventDefault()
  if (state === 'running') void askAndEnd()
}

async function askAndEnd(): Promise<void> {
  if (await mayEnd()) await flushAndEnd()
}

/** Asks what is asked before the end. Whatever begins something that needs the end asks first. */
export async function mayEnd(): Promise<boolean> {
  if (state !== 'running') return false
  state = 'asking'
  for (const mayQuit of questions) {
    const isAllowed = await mayQuit().catch((error: unknown) => {
      logger.error('[应用] 退出前未能询问:', error)
      return true
    })
    if (state !== 'asking') return false // the system didn't wait for the answer
    if (!isAllowed) {
      state = 'running'
      return false
    }
  }
  state = 'running'
  return true
}

async function flushAndEnd(): Promise<void> {
  state = 'flushing'
  attempt(() => session.defaultSession.flushStorageData())
  const flushing = flushes.map((flush) =>
    flush().catch((error: unknown) => logger.warn(`[应用] 退出前 ${flush.name} 失败:`, error)),
  )
  await endsWithin(flushLimit, Promise.all(flushing))
  state = 'ending'
  app.quit()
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
