/** The settings and two sites of the service in windows of their own, one of each kind at most. */
import { BrowserWindow, dialog, type WebContents } from 'electron'
import type { FeatureWindowKind, SettingsSection } from '../../shared/channels/featureWindows'
import { getWindowColours } from '../appearance/appearance'
import { configuration } from '../configuration'
import { answer, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { pageProgramFile } from '../pages'
import { registerStatisticsSurface, trackMainDesktopAction } from '../statistics'
import { mainStore } from '../store/mainStore'
import type { BrowserManager } from '../tabs/BrowserManager'
import { guardFeatureWindow } from './featureWindowPolicy'
import { sandboxedPage } from '../windows/pagePreferences'
import { placeBeside } from '../windows/placement'

const WINDOWS: Record<FeatureWindowKind, { title: string; width: number; height: number }> = {
  settings: { title: '设置', width: 980, height: 700 },
  research: { title: '科研助手', width: 1100, height: 800 },
  job: { title: '求职助手', width: 1100, height: 800 },
}
const SETTINGS_SECTIONS: readonly string[] = [
  'general',
  'appearance',
  'data',
  'profile',
  'shortcut',
  'myvoice',
  'selection',
  'privacy',
  'about',
  'individuation',
] satisfies SettingsSection[]

export interface FeatureWindows {
  /** The page of the open settings window. */
  settingsContents: () => WebContents | undefined
  dispose: () => void
}

export function setupFeatureWindows(mainWindow: BrowserWindow, tabs: BrowserManager): FeatureWindows {
  const windows = new Map<FeatureWindowKind, BrowserWindow>()
  let section: SettingsSection = 'general'
  const settingsContents = () => windows.get('settings')?.webContents
  const showSection = (): void => void safeSendToWebContents(settingsContents(), 'settings:section', section)

  const open = (kind: FeatureWindowKind): void => {
    const opened = windows.get(kind)
    if (opened) {
      if (kind === 'settings') showSection()
      if (opened.isMinimized()) opened.restore()
      opened.show()
      opened.focus()
      return
    }
    const window = createWindow(mainWindow, kind)
    windows.set(kind, window)
    if (kind === 'settings') window.webContents.on('did-finish-load', showSection)
    window.on('closed', () => {
      if (windows.get(kind) !== window) return
      windows.delete(kind)
      if (mainWindow.isDestroyed()) return
      mainWindow.show()
      mainWindow.focus()
    })
    void loadUntilShown(window, kind, section)
  }

  const destroyAll = (): void => {
    const closing = [...windows.values()]
    windows.clear()
    for (const window of closing) window.destroy()
  }

  const forgetIdentity = async (...keys: ('ssoSessionId' | 'account_id')[]): Promise<void> => {
    for (const key of keys) mainStore.set(key, '') // closes these windows, that of the asking page too
    await tabs.openHome('reload')
    for (const { id, active } of tabs.getTabs()) if (!active) tabs.refreshTab(id)
    safeSendToWebContents(mainWindow.webContents, 'session:user-info-changed')
  }

  const fromDeskOrSettings = programRoute('desk', 'settings')
  const fromSettingsWindow: SenderRule = (request) =>
    fromDeskOrSettings(request) && request.sender === settingsContents()
  const denied = 'feature_window_denied'

  const undo = [
    mainStore.watch('ssoSessionId', destroyAll),
    mainStore.watch('account_id', destroyAll),
    answer(
      'feature-window:open',
      fromDeskOrSettings,
      (_request, kind, wanted = 'general') => {
        if (!Object.hasOwn(WINDOWS, kind)) throw new Error(denied)
        if (kind === 'settings') {
          if (!SETTINGS_SECTIONS.includes(wanted)) throw new Error('feature_section_denied')
          section = wanted
        }
        open(kind)
      },
      denied,
    ),
    answer('feature-window:sign-out', fromDeskOrSettings, () => forgetIdentity('ssoSessionId'), denied),
    answer(
      'feature-window:account-deleted',
      fromDeskOrSettings,
      () => forgetIdentity('ssoSessionId', 'account_id'),
      denied,
    ),
    answer('feature-window:close-settings', fromSettingsWindow, () => windows.get('settings')?.close(), denied),
  ]
  return {
    settingsContents,
    dispose: () => {
      for (const end of undo) end()
      destroyAll()
    },
  }
}

function createWindow(mainWindow: BrowserWindow, kind: FeatureWindowKind): BrowserWindow {
  const { title, ...size } = WINDOWS[kind]
  const window = new BrowserWindow({
    ...placeBeside(mainWindow, size, { width: 760, height: 520 }),
    parent: mainWindow,
    title: `${title} · BranticOndrel`,
    show: false,
    backgroundColor: getWindowColours().background,
    autoHideMenuBar: true,
    webPreferences: sandboxedPage(),
  })
  window.on('page-title-updated', (event) => event.preventDefault())
  window.once('ready-to-show', () => {
    window.show()
    window.focus()
  })
  registerStatisticsSurface(window.webContents, kind, window)
  guardFeatureWindow(window, kind)
  return window
}

async function load(window: BrowserWindow, kind: FeatureWindowKind, section: SettingsSection): Promise<void> {
  if (kind === 'settings') return window.loadFile(pageProgramFile, { query: { section }, hash: '/settings' })
  const url = new URL(configuration.featureWindows[kind])
  url.searchParams.set('uid', mainStore.getText('account_id') ?? '')
  url.searchParams.set('sid', mainStore.getText('ssoSessionId') ?? '')
  return window.loadURL(url.href)
}

/** Offers to try again for as long as the page can't be loaded. */
async function loadUntilShown(window: BrowserWindow, kind: FeatureWindowKind, section: SettingsSection): Promise<void> {
  try {
    await load(window, kind, section)
    trackMainDesktopAction(`${kind}_open`, 'success')
  } catch (error) {
    // a page that moves on by itself ends its first load this way
    if (window.isDestroyed() || (error as NodeJS.ErrnoException).code === 'ERR_ABORTED') return
    trackMainDesktopAction(`${kind}_open`, 'failed')
    window.show()
    const wantsRetry = await askForRetry(window, WINDOWS[kind].title)
    if (window.isDestroyed()) return
    if (wantsRetry) await loadUntilShown(window, kind, section)
    else window.close()
  }
}

async function askForRetry(window: BrowserWindow, title: string): Promise<boolean> {
  const { response } = await dialog.showMessageBox(window, {
    type: 'warning',
    title,
    message: '页面暂时无法加载，请检查网络后重试。',
    buttons: ['重试', '关闭'],
    defaultId: 0,
    cancelId: 1,
  })
  return response === 0
}
