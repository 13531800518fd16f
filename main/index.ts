import { app, type BrowserWindow } from 'electron'
import { getMainWindow } from './mainWindow/accessors'
import { initAppearance } from './appearance/appearance'
import { setupClientInfoIpc } from './client/clientInfo'
import { resolveLogDirectory } from './log/logDirectory'
import { logger, startLogging } from './log/logger'
import { answer, anyPage } from './messages'
import { installPermissionHandlers } from './network/permissions'
import { followPresses } from './network/presses'
import { isMac, isOpenHarmony, platform } from './platform'
import { installAutoStartRequests } from './preferences/autoStart'
import { initDesktopPreferences } from './preferences/desktopPreferences'
import { setupIpcHandlers } from './startup/setupIpcHandlers'
import { reportApplicationEvent } from './startup/applicationEvents'
import { initCrashReporting } from './startup/crashReporting'
import { runDeferredSteps } from './startup/deferredSteps'
import { endsWithin } from './startup/endsWithin'
import { markStartupPerformance } from './startup/performance'
import { installQuitSequence } from './startup/quit'
import { followSecondStarts, openWaitingAddresses } from './startup/secondStart'
import { setupStatisticsIpc, shutdownStatistics } from './statistics'
import { tellUnsavedData, runWithoutDataFolder } from './startup/unsavedData'
import { resetAnswerFlags } from './store/answerFlags'
import { JsonStore } from './store/jsonStore'
import { isWritableDirectory } from './store/makeFolder'
import { installStoreRequests } from './store/requests'
import { showMainWindow } from './mainWindow/bringForward'
import { askBeforeLeaving } from './windows/askBeforeLeaving'
import { installDeveloperKeys } from './windows/developerKeys'
import { whenReadyToShow } from './windows/whenReadyToShow'
import { createMainWindow, openFirstTab } from './mainWindow/mainWindow'
import { setupWindowIpc } from './mainWindow/requests'

const keepsData = isWritableDirectory(app.getPath('userData'))
if (!keepsData) runWithoutDataFolder()

// one instance: it hears of every further start. The lock lies in the data folder, too
if (app.requestSingleInstanceLock() || !keepsData) {
  begin()
} else {
  if (!app.isPackaged) console.log('BranticOndrel is running already: its window comes forward.')
  app.quit()
}

function begin(): void {
  const dataFolder = !app.isPackaged || isOpenHarmony ? app.getPath('userData') : undefined
  startLogging(resolveLogDirectory(platform.system, dataFolder), !app.isPackaged)
  initCrashReporting()
  installQuitSequence(shutdownStatistics)
  tellUnsavedData()
  followSecondStarts()
  void app.whenReady().then(start)
}

/** Everything that a page may ask is answered before the first page loads. */
async function start(): Promise<void> {
  markStartupPerformance('appReady')
  const steps = [
    resetAnswerFlags,
    initAppearance,
    initDesktopPreferences,
    setIdentity,
    followPresses,
    installPermissionHandlers,
    setupPlatformIpc,
    setupStatisticsIpc,
    setupClientInfoIpc,
    installStoreRequests,
    installAutoStartRequests,
    setupWindowIpc,
    setupIpcHandlers,
    installDeveloperKeys,
    askBeforeLeaving,
  ]
  for (const step of steps) await attempt(step)
  await openMainWindow()
  app.on('activate', () => void (getMainWindow() ? showMainWindow() : openMainWindow()))
}

/** Under this name the system groups windows and shows notifications. */
function setIdentity(): void {
  // other systems know windows by the application itself, and their shell lacks this function
  if (process.platform === 'win32') app.setAppUserModelId(app.isPackaged ? 'RerovuZuzu' : process.execPath)
}

function setupPlatformIpc(): void {
  answer('platform:name', anyPage, () => platform.system)
}

async function openMainWindow(): Promise<void> {
  const window = createMainWindow()
  whenReadyToShow(window, () => showFirst(window))
  window.webContents.on('did-finish-load', () => {
    markStartupPerformance('pageLoaded')
    runDeferredSteps(window, !app.isPackaged)
  })
  await openFirstTab()
  openWaitingAddresses()
  if (!keepsData) JsonStore.onUnsaved()
}

function showFirst(window: BrowserWindow): void {
  const openedAtLogin = isMac && app.getLoginItemSettings().wasOpenedAtLogin
  if (!openedAtLogin) window.show()
  markStartupPerformance('windowShown')
  reportApplicationEvent('APP_LAUNCH_SUCCESS')
}

/** A step that fails or hangs must not keep the application from its window. */
async function attempt(step: () => void | Promise<void>): Promise<void> {
  try {
    if (!(await endsWithin(3000, (async () => step())()))) logger.error(`[启动] ${step.name} 超时`)
  } catch (error) {
    logger.error(`[启动] ${step.name} 失败:`, error)
  }
}
