/**
 * The small tools beside the main window. Each feature adds itself to `quickTools` before the main window opens; until
 * one exists, the operations here do without it.
 */
import type { BrowserWindow } from 'electron'
import { logger } from '../log/logger'
import { isOpenHarmony } from '../platform'
import { mainStore } from '../store/mainStore'

export interface QuickClientWindowManager {
  /** Creates the launcher hidden; focuses it when it exists. */
  createQuickClientWindow(): void
  getWindow(): BrowserWindow | undefined
  isVisible(): boolean
  show(): void
  hide(): void
}
export interface FloatingBall {
  createFloatingBallWindow(): BrowserWindow
  toggleFloatingBall(on: boolean): void
  setupFloatingBallIpc(): void
}
type CaptureEntry = 'menu' | 'shortcut'

export const quickTools: {
  quickClient?: QuickClientWindowManager
  floatingBall?: FloatingBall
  bootCapture?: (entry: CaptureEntry) => void
  openImageViewer?: (image: unknown) => void
} = {}

/** Shows or hides the launcher, while somebody is signed in. */
export function toggleQuickClient(): void {
  const { quickClient } = quickTools
  if (!mainStore.get('ssoSessionId')) return
  if (quickClient?.isVisible()) quickClient.hide()
  else quickClient?.show()
}

export function startScreenCapture(entry: CaptureEntry = 'menu'): void {
  try {
    quickTools.bootCapture?.(entry)
  } catch (error) {
    logger.error('启动截图失败:', error)
  }
}

export function openImageViewer(image: unknown): void {
  mainStore.set('isShowImageViewer', 'true')
  quickTools.openImageViewer?.(image)
}

export function toggleFloatingBall(on: boolean): void {
  if (!isOpenHarmony) quickTools.floatingBall?.toggleFloatingBall(on)
}
