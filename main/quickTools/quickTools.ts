/**
 * The small tools beside the main window. Tray, shortcuts and pages start them here, whoever brings them: a feature puts
 * its tool in when it is installed. What is absent does nothing.
 */
import { logger } from '../log/logger'
import { mainStore } from '../store/mainStore'

/** In milliseconds: until the menu in which a capture was chosen has left the screen. */
const FADING_TIME = 250

type CaptureEntry = 'menu' | 'shortcut'

export const quickTools: {
  quickClient?: { isVisible(): boolean; show(): void; hide(): void }
  floatingBall?: { toggleFloatingBall(on: boolean): void }
  bootCapture?: (entry: CaptureEntry) => void
  /** A capture lies over the screen: what opens now would be behind it. */
  isScreenHeld?: () => boolean
  openImageViewer?: (image: unknown) => void
} = {}

/** Shows or hides the launcher, while somebody is signed in. */
export function toggleQuickClient(): void {
  const { quickClient } = quickTools
  if (!mainStore.get('ssoSessionId') || quickTools.isScreenHeld?.()) return
  if (quickClient?.isVisible()) quickClient.hide()
  else quickClient?.show()
}

export function startScreenCapture(entry: CaptureEntry = 'menu'): void {
  const start = (): void => {
    try {
      quickTools.bootCapture?.(entry)
    } catch (error) {
      logger.error('启动截图失败:', error)
    }
  }
  if (entry === 'menu') setTimeout(start, FADING_TIME)
  else start()
}

export function openImageViewer(image: unknown): void {
  mainStore.set('isShowImageViewer', 'true')
  quickTools.openImageViewer?.(image)
}

export function toggleFloatingBall(on: boolean): void {
  quickTools.floatingBall?.toggleFloatingBall(on)
}
