import { app, BrowserWindow, screen } from 'electron'
import { TAB_BAR_HEIGHT } from '../../shared/measures'
import {
  getBrowserManager,
  setAiChatManager,
  setBrowserManager,
  setHomeView,
  setInitialTabId,
  setMainWindow,
} from './accessors'
import { getWindowColours } from '../appearance/appearance'
import { logger } from '../log/logger'
import { bridgeScript, pageProgramFile, rendererUrlArguments } from '../pages'
import { isMac, isOpenHarmony } from '../platform'
import { markStartupPerformance } from '../startup/performance'
import { isEnding } from '../startup/quit'
import { BrowserManager } from '../tabs/BrowserManager'
import { AiChatManager } from '../sidePanel/AiChatManager'
import { LayoutManager } from '../sidePanel/LayoutManager'
import { getApplicationIcon } from '../windows/icons'
import { centreIn } from '../windows/placement'

/** In pixels. */
const SIZE = { width: 1280, height: 800 }
const MINIMUM = { width: 800, height: 700 }

/** Creates the window, hidden, with what lives in it. Its own page is the title bar; the tabs lie below that. */
export function createMainWindow(): BrowserWindow {
  const window = openWindow()
  setMainWindow(window)
  window.loadFile(pageProgramFile).catch((error: unknown) => {
    if (!isEnding()) logger.error('[主窗口] 页面加载失败:', error)
  })
  window.on('close', (event) => {
    if (isOpenHarmony && isEnding()) return
    event.preventDefault()
    if (isOpenHarmony) app.quit()
    else window.hide()
  })
  if (isMac) app.dock?.setIcon(getApplicationIcon())
  const tabs = new BrowserManager(window)
  tabs.companions.networkMonitor.startMonitoring()
  const sidePanel = new AiChatManager(window)
  new LayoutManager(window, tabs, sidePanel).adjustLayout()
  setBrowserManager(tabs)
  setAiChatManager(sidePanel)
  markStartupPerformance('windowCreated')
  return window
}

function openWindow(): BrowserWindow {
  const { background, symbols } = getWindowColours()
  return new BrowserWindow({
    // laptops with enlarged text have less room
    ...centreIn(screen.getPrimaryDisplay().workArea, SIZE, MINIMUM),
    show: false,
    backgroundColor: background,
    frame: false,
    autoHideMenuBar: true,
    fullscreenable: false,
    titleBarStyle: 'hidden',
    titleBarOverlay: { color: 'rgba(255, 255, 255, 0)', symbolColor: symbols, height: TAB_BAR_HEIGHT - 1 },
    trafficLightPosition: { x: 15, y: (TAB_BAR_HEIGHT - 12) / 2 },
    icon: getApplicationIcon(),
    webPreferences: {
      preload: bridgeScript('index'),
      additionalArguments: rendererUrlArguments(),
      sandbox: false,
      contextIsolation: true,
      nodeIntegration: false,
    },
  })
}

/** Opens the desk in the first tab. */
export async function openFirstTab(): Promise<void> {
  const tabs = getBrowserManager()
  if (!tabs) return
  try {
    const tabId = await tabs.openActiveTab(null, 'desk')
    setInitialTabId(tabId)
    setHomeView(tabs.getTabView(tabId))
    markStartupPerformance('initialTabCreated')
  } catch (error) {
    logger.info('Failed to create initial tab:', error)
  }
}
