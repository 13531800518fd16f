import { BrowserWindow, nativeTheme, webContents } from 'electron'
import type { AppearancePreference, DesktopAppearance } from '../../shared/channels/appearance'
import { answer, answerSync, programPage, safeSendToWebContents } from '../messages'
import { isRendererPage } from '../pages'
import { isMac } from '../platform'
import { mainStore } from '../store/mainStore'

const storeKey = 'desktop-appearance-v1'
const preferences: readonly unknown[] = ['light', 'dark', 'system'] satisfies AppearancePreference[]
const isPreference = (value: unknown): value is AppearancePreference => preferences.includes(value)

function getAppearance(): DesktopAppearance {
  const stored = mainStore.get(storeKey)
  return {
    preference: isPreference(stored) ? stored : 'light',
    resolved: nativeTheme.shouldUseDarkColors ? 'dark' : 'light',
  }
}

/** The colours that a window has before its page draws, and those of the system's window buttons. */
export function getWindowColours(): { background: string; symbols: string } {
  return nativeTheme.shouldUseDarkColors
    ? { background: '#141414', symbols: '#eeeeee' }
    : { background: '#ffffff', symbols: '#242424' }
}

/** Takes up the stored choice; before the first window, so that nothing flashes in the wrong colour. */
export function initAppearance(): void {
  nativeTheme.themeSource = getAppearance().preference
  nativeTheme.on('updated', broadcastAppearance)
  answerSync('appearance:initial', getAppearance)
  answer('appearance:set', programPage, (_request, preference) => setAppearance(preference), 'appearance_denied')
}

function setAppearance(preference: unknown): DesktopAppearance {
  if (!isPreference(preference)) throw new Error('appearance_denied')
  mainStore.set(storeKey, preference)
  nativeTheme.themeSource = preference
  broadcastAppearance()
  return getAppearance()
}

function broadcastAppearance(): void {
  const appearance = getAppearance()
  for (const page of webContents.getAllWebContents()) {
    if (isRendererPage(page)) safeSendToWebContents(page, 'appearance:changed', appearance)
  }
  for (const window of BrowserWindow.getAllWindows()) {
    if (!window.isDestroyed() && isRendererPage(window.webContents)) paintWindow(window)
  }
}

function paintWindow(window: BrowserWindow): void {
  const { background, symbols } = getWindowColours()
  // the main window, the settings and the task search; other windows are transparent or have colours of their own
  if (/^(#\/?(settings|task-search))?$/.test(new URL(window.webContents.getURL()).hash)) {
    window.setBackgroundColor(background)
  }
  if (isMac) return
  try {
    window.setTitleBarOverlay({ color: '#00000000', symbolColor: symbols })
  } catch {
    // a window without the system's buttons
  }
}
