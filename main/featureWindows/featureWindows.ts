/** The settings and two sites of the service in windows of their own, one of each kind at most. */
import { type BrowserWindow, dialog } from 'electron'
import type { FeatureWindowKind, SettingsSection } from '../../shared/channels/featureWindows'
import { configuration } from '../configuration'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, programRoute, safeSendToWebContents, type SenderRule } from '../messages'
import { localRouteAddress } from '../pages'
import { trackMainDesktopAction } from '../statistics'
import { mainStore } from '../store/mainStore'
import { guardSettings, guardSite } from './featureWindowPolicy'
import { openWanted, openWindowAsTab } from '../tabs/newWindows'
import { bringToFront, createWindow, showWhenReady } from '../windows/createWindow'
import { placeBeside } from '../windows/placement'

const WINDOWS: Record<FeatureWindowKind, { title: string; width: number; height: number }> = {
  settings: { title: '设置', width: 980, height: 700 },
  research: { title: '科研助手', width: 1100, height: 800 },
  job: { title: '求职助手', width: 1100, height: 800 },
}
/**
 * `satisfies` holds the names to the type, while the wider string type lets includes() check
 * whatever text a page sends.
 */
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

/**
 * The requests share one map of open windows and one remembered section. open() either reuses the
 * window of a kind or builds, guards, registers and loads a new one.
 */
export const installFeatureWindows: Feature = (mainWindow, tabs) => {
  const windows = new Map<FeatureWindowKind, BrowserWindow>()
  let section: SettingsSection = 'general'
  const settingsContents = () => windows.get('settings')?.webContents
  const showSection = (): void => void safeSendToWebContents(settingsContents(), 'settings:section', section)

  const open = (kind: FeatureWindowKind): void => {
    const opened = windows.get(kind)
    if (opened) {
      // An open page is told the section in a message instead of being loaded again; one that is
      // still loading asks for it with 'settings:ready'.
      if (kind === 'settings') showSection()
      bringToFront(opened)
      return
    }
    const window = openWindow(mainWindow, kind)
    if (kind === 'settings') guardSettings(window)
    else
      guardSite(window, kind, {
        openWindow: (opener, details) => openWindowAsTab(tabs, opener.webContents, details),
        open: (address) => void openWanted(tabs, address),
      })
    // Registered before the page loads, so a second request meanwhile finds this window instead of
    // opening another.
    windows.set(kind, window)
    window.on('closed', () => windows.delete(kind))
    // only where the user closes it, not where it ends with the session
    window.on('close', () => window.once('closed', () => bringToFront(mainWindow)))
    // Not awaited, so the request is answered while the page loads. The section goes along as it
    // is now, also for later tries.
    void loadUntilShown(window, kind, section)
  }

  const fromDeskOrSettings = programRoute('desk', 'settings')
  // The route alone isn't enough here: the sender must also be the contents of the settings window
  // that is open now. Without such a window nobody passes.
  const fromSettingsWindow: SenderRule = (request) =>
    fromDeskOrSettings(request) && request.sender === settingsContents()
  const denied = 'feature_window_denied'

  return [
    // the section may have changed while the page was loading
    listen('settings:ready', fromSettingsWindow, showSection),
    () => {
      // destroy() emits 'closed' but not 'close', so the entries leave the map and the main window
      // isn't brought to the front.
      for (const window of windows.values()) window.destroy()
    },
    answer(
      'feature-window:open',
      fromDeskOrSettings,
      (_request, kind, wanted = 'general') => {
        // hasOwn rather than `in`, which would let inherited names such as 'toString' pass.
        if (!Object.hasOwn(WINDOWS, kind)) throw new Error(denied)
        if (kind === 'settings') {
          if (!SETTINGS_SECTIONS.includes(wanted)) throw new Error('feature_section_denied')
          // Set before open(), which reads it both for an open window and for a new one. A request
          // without a section goes back to 'general'.
          section = wanted
        }
        open(kind)
      },
      denied,
    ),
    answer('feature-window:close-settings', fromSettingsWindow, () => windows.get('settings')?.close(), denied),
  ]
}

function openWindow(mainWindow: BrowserWindow, kind: FeatureWindowKind): BrowserWindow {
  const { title, ...size } = WINDOWS[kind]
  const window = createWindow(
    { title, bridge: 'tab', role: kind, endsWithSession: true, colours: 'theme' },
    { ...placeBeside(mainWindow, size, { width: 760, height: 520 }), parent: mainWindow },
  )
  showWhenReady(window)
  return window
}

async function load(window: BrowserWindow, kind: FeatureWindowKind, section: SettingsSection): Promise<void> {
  if (kind === 'settings') return window.loadURL(localRouteAddress('settings', `section=${section}`))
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
    // The window may still be hidden, as its page may not have become ready, and the question
    // belongs to it.
    window.show()
    const wantsRetry = await askForRetry(window, WINDOWS[kind].title)
    // The window can end while the question is open, and calls on a destroyed window throw.
    if (window.isDestroyed()) return
    // Each new try waits for the user's answer, so a dead connection makes no busy loop.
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
  // Escape or closing the question gives cancelId, which is 1, and so counts as no.
  return response === 0
}
