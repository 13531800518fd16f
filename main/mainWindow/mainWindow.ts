import { app, type BrowserWindow, screen } from 'electron'
import { TAB_BAR_HEIGHT } from '../../shared/measures'
import { getWindowColours } from '../appearance/colours'
import { features } from '../features'
import { logger } from '../log/logger'
import { mayCapture } from '../network/permissions'
import { isRendererPage, ownPages, pageProgramAddress } from '../pages'
import { isMac, isOpenHarmony } from '../platform'
import { silence } from '../speech/speech'
import { markStartupPerformance } from '../startup/performance'
import { isEnding, onQuit } from '../startup/quit'
import { BrowserManager } from '../tabs/BrowserManager'
import type { BrowserTab } from '../tabs/BrowserTab'
import { createWindow } from '../windows/createWindow'
import { getApplicationIcon } from '../windows/icons'
import { centreIn } from '../windows/placement'
import { getBrowserManager, setBrowserManager } from './accessors'
import { hideWindow } from './hideWindow'

/** In pixels. */
const SIZE = { width: 1280, height: 800 }
const MINIMUM = { width: 800, height: 700 }

/** Creates the window, hidden, with what lives in it. */
export function createMainWindow(): BrowserWindow {
  const window = openWindow()
  window.on('close', (event) => {
    if (isOpenHarmony && isEnding()) return
    event.preventDefault()
    silence(...ownPages('desk', 'ai-chat-manager'))
    if (isOpenHarmony) app.quit()
    // there may be no tray to bring it back, and nothing tells
    else if (process.platform === 'linux') window.minimize()
    else hideWindow(window, process.platform, tabs.tabs.some(isAtWork))
  })
  if (isMac) app.dock?.setIcon(getApplicationIcon())

  const tabs = new BrowserManager(window)
  setBrowserManager(tabs)
  const undo = features.flatMap((install) => install(window, tabs))
  const release = (): void => {
    for (const end of undo.splice(0)) end()
    tabs.cleanupEventListeners()
  }
  window.on('closed', release)
  onQuit(release)
  markStartupPerformance('windowCreated')
  return window
}

/** A site that plays sound or may watch goes on behind a window that nobody sees. */
const isAtWork = ({ page }: BrowserTab): boolean =>
  !page.isDestroyed() && !isRendererPage(page) && (page.isCurrentlyAudible() || mayCapture(page))

function openWindow(): BrowserWindow {
  return createWindow(
    { bridge: 'index', sandbox: false, role: 'none', endsWithSession: false, isPermanent: true, colours: 'theme' },
    {
      // laptops with enlarged text have less room
      ...centreIn(screen.getPrimaryDisplay().workArea, SIZE, MINIMUM),
      frame: false,
      titleBarStyle: 'hidden',
      titleBarOverlay: {
        color: 'rgba(255, 255, 255, 0)',
        symbolColor: getWindowColours().symbols,
        height: TAB_BAR_HEIGHT - 1,
      },
      trafficLightPosition: { x: 15, y: (TAB_BAR_HEIGHT - 12) / 2 },
      icon: getApplicationIcon(),
    },
  )
}

/** Opens the desk in the first tab, and the title bar above it: the window's own page. People wait for the desk. */
export async function loadPages(window: BrowserWindow): Promise<void> {
  const firstTab = getBrowserManager()?.openActiveTab(null, 'desk')
  window.loadURL(pageProgramAddress).catch((error: unknown) => {
    if (!isEnding()) logger.error('[主窗口] 页面加载失败:', error)
  })
  try {
    await firstTab
    markStartupPerformance('initialTabCreated')
  } catch (error) {
    logger.info('Failed to create initial tab:', error)
  }
}
