/*
 * Starts the application. The instance lock decides whether this process begins or quits; begin
 * prepares logging, crash reports and quitting, and once Electron is ready, start runs the
 * installation steps and opens the main window. The steps run one after another, and a failing one
 * is logged and passed over. Whether the data folder is writable is found out once, at load, and
 * decides about the lock and about what is told after the pages have loaded.
 */
import { app, type BrowserWindow } from 'electron'
import { initAppearance } from './appearance/appearance'
import { setupClientInfoIpc } from './client/clientInfo'
import { installClipboard } from './clipboard/clipboard'
import { resolveLogDirectory } from './log/logDirectory'
import { logger, startLogging } from './log/logger'
import { getMainWindow } from './mainWindow/accessors'
import { showMainWindow } from './mainWindow/bringForward'
import { createMainWindow, loadPages } from './mainWindow/mainWindow'
import { answer, anyPage } from './messages'
import { installPermissionHandlers } from './network/permissions'
import { followPresses } from './network/presses'
import { installCaptchaRedirect } from './network/requestHooks'
import { isMac, isOpenHarmony, platform } from './platform'
import { installAutoStart } from './preferences/autoStart'
import { initDesktopPreferences } from './preferences/desktopPreferences'
import { installForbiddenApps } from './selectionTool/forbiddenApps'
import { installShortcuts } from './shortcuts/shortcuts'
import { installSpeech } from './speech/speech'
import { afterFirstPage, beginSteps } from './startup/afterFirstPage'
import { reportApplicationEvent } from './startup/applicationEvents'
import { initCrashReporting } from './startup/crashReporting'
import { endsWithin } from './startup/endsWithin'
import { markStartupPerformance } from './startup/performance'
import { mayQuit } from './startup/askPages'
import { askBeforeQuit, installQuitSequence } from './startup/quit'
import { installQuitKey } from './startup/quitKey'
import { followSecondStarts, openWaitingAddresses } from './startup/secondStart'
import { tellUnsavedData, runWithoutDataFolder } from './startup/unsavedData'
import { setupStatisticsIpc, shutdownStatistics } from './statistics'
import { resetAnswerFlags } from './store/answerFlags'
import { JsonStore } from './store/jsonStore'
import { isWritableDirectory } from './store/makeFolder'
import { installStoreRequests } from './store/requests'
import { installTray } from './tray/tray'
import { flushTypedTexts, installTypedTexts } from './typedTexts'
import { askBeforeLeaving } from './windows/askBeforeLeaving'
import { installContextMenu } from './windows/contextMenu'
import { installDeveloperKeys } from './windows/developerKeys'
import { whenReadyToShow } from './windows/whenReadyToShow'

const keepsData = isWritableDirectory(app.getPath('userData'))
if (!keepsData) runWithoutDataFolder()

// one instance: it hears of every further start. The lock lies in the data folder, too
if (app.requestSingleInstanceLock() || !keepsData) {
  // Also reached when the lock was refused but the data folder isn't writable: the refusal then
  // says nothing about another instance.
  begin()
} else {
  if (!app.isPackaged) console.log('BranticOndrel is running already: its window comes forward.')
  app.quit()
}

function begin(): void {
  // With a folder given, logs go only there; a packaged application elsewhere passes undefined and
  // lets resolveLogDirectory try its own candidates.
  const dataFolder = !app.isPackaged || isOpenHarmony ? app.getPath('userData') : undefined
  // Comes first, so that what the following calls log can reach a file and uncaught failures are
  // recorded.
  startLogging(resolveLogDirectory(platform.system, dataFolder), !app.isPackaged)
  initCrashReporting()
  installQuitSequence([flushTypedTexts, shutdownStatistics])
  askBeforeQuit(mayQuit)
  tellUnsavedData()
  followSecondStarts()
  void app.whenReady().then(start)
}

/** Everything that a page may ask is answered before the first page loads. */
async function start(): Promise<void> {
  markStartupPerformance('appReady')
  // Functions are listed by name because attempt writes step.name into the log; an anonymous one
  // would leave no trace of which step failed.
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
    installTypedTexts,
    installCaptchaRedirect,
    installAutoStart,
    installClipboard,
    installForbiddenApps,
    installSpeech,
    installTray,
    installShortcuts,
    installDeveloperKeys,
    installQuitKey,
    askBeforeLeaving,
  ]
  // Awaited in turn, so a step can rely on the earlier ones having ended, unless they failed or
  // ran out of time.
  for (const step of steps) await attempt(step)
  await openMainWindow()
  // Added only after the first window has been opened, so that an activation during the start
  // can't make a second one. Later it brings the window forward, or makes a new one if there is
  // none.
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
  // This and the load listener are attached before loadPages, or their events could be missed.
  whenReadyToShow(window, () => showFirst(window))
  window.webContents.on('did-finish-load', () => {
    markStartupPerformance('pageLoaded')
    beginSteps()
  })
  afterFirstPage('setupContextMenu', 1500, () => {
    markStartupPerformance('networkMonitorStarted')
    // The step runs later, when the window may already have been closed.
    if (!window.isDestroyed()) installContextMenu(window.webContents, !app.isPackaged)
  })
  await loadPages(window)
  // Waits for loadPages, so that the addresses find loaded pages.
  openWaitingAddresses()
  if (!keepsData) JsonStore.onUnsaved()
}

function showFirst(window: BrowserWindow): void {
  // On a Mac, a start at login leaves the window hidden; on other systems the login settings
  // aren't asked.
  const openedAtLogin = isMac && app.getLoginItemSettings().wasOpenedAtLogin
  if (!openedAtLogin) window.show()
  markStartupPerformance('windowShown')
  reportApplicationEvent('APP_LAUNCH_SUCCESS')
}

/** A step that fails or hangs must not keep the application from its window. */
async function attempt(step: () => void | Promise<void>): Promise<void> {
  try {
    // The async wrapper turns a plain throw into a rejection, so that the catch gets both kinds. A
    // step that runs out of time isn't cancelled: it goes on beside the later ones. One that
    // blocks the thread can't be cut short here.
    if (!(await endsWithin(3000, (async () => step())()))) logger.error(`[启动] ${step.name} 超时`)
  } catch (error) {
    logger.error(`[启动] ${step.name} 失败:`, error)
  }
}
