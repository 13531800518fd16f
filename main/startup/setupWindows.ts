/*
 * Sets up the launcher, floating ball and shortcuts a single time, and from then on passes the
 * main window's maximized state to its page.
 */
import { getBrowserManager, getMainWindow } from '../mainWindow/accessors'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { isOpenHarmony } from '../platform'
import { quickTools } from '../quickTools/quickTools'
import { mainStore } from '../store/mainStore'
import { globalShortcuts } from '../shortcuts/shortcuts'

let isDone = false

/** Creates the launcher and the floating ball, and registers the global shortcuts: what the first page can do without. */
export function setupWindows(): void {
  if (isDone) {
    logger.warn('[setupWindows] 已经初始化过，跳过重复调用')
    return
  }
  const window = getMainWindow()
  if (!window || !getBrowserManager()) {
    logger.warn('[setupWindows] mainWindow/browserManager 尚未就绪，跳过初始化')
    return
  }
  // Set after the check above, so that a call that came too early can be repeated.
  isDone = true
  quickTools.quickClient?.createQuickClientWindow()
  if (!isOpenHarmony) showFloatingBall()
  globalShortcuts.registerAll()
  logger.info('快捷键注册完成')
  window.on('maximize', () => safeSendToWebContents(window.webContents, 'window:maximized', true))
  window.on('unmaximize', () => safeSendToWebContents(window.webContents, 'window:maximized', false))
  logger.info('[setupWindows] 初始化完成')
}

function showFloatingBall(): void {
  // A ball that fails must not keep the shortcuts from being registered.
  try {
    const ball = quickTools.floatingBall?.createFloatingBallWindow()
    // The setting is stored as text: with nothing stored the ball shows, and any value other than
    // 'true' hides it.
    const isOn = (mainStore.get('floatingBall') ?? 'true') === 'true'
    if (isOn) ball?.show()
    else ball?.hide()
    logger.info(`悬浮球初始化状态: ${isOn}`)
  } catch (error) {
    logger.info('初始化悬浮球状态失败:', error)
  }
}
