import { setTimeout } from 'node:timers/promises'
import { type BrowserWindow, screen, type WebContents } from 'electron'
import type { CaptureDisplay } from '../../shared/channels/capture'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { showOverFullScreen } from '../windows/smallWindows'
import { boundsOf, captureDisplayOf, panelOn } from './captureRules'
import { takePicture } from './takePicture'

/** Until the system has drawn the screen without a window that was just hidden. */
const HIDING_TIME = 80
const PAGE_PATIENCE = 10_000
/** Only so Linux puts a window over its bars. Elsewhere the window's level does, and macOS would hide Dock and menu bar after it. */
const isFullScreenWindow = process.platform === 'linux'

interface CaptureWindow {
  window: BrowserWindow
  /** Its page listens. */
  isReady: Promise<void>
  announceReady: () => void
}

async function answerOf(page: Promise<void>): Promise<void> {
  const isTooLate = setTimeout(PAGE_PATIENCE, true, { ref: false })
  if (await Promise.race([page, isTooLate])) throw new Error('The capture page does not answer')
}

export const getCursorDisplay = (): CaptureDisplay =>
  captureDisplayOf(screen.getDisplayNearestPoint(screen.getCursorScreenPoint()))

/** The window that lies frozen over a display. It is kept between captures. */
export class Screenshots {
  private current: CaptureWindow | undefined
  /** Over which it lies, or has lain last. */
  private display: CaptureDisplay | undefined
  /** Raised by every capture and every end: a picture that comes later isn't shown. */
  private passes = 0
  private announceDrawn = (_pass: number): void => {}
  /** From the beginning of a capture until the user has chosen what becomes of it. */
  holdsScreen = false

  /** @param onLeave the user wants to leave, or the window is gone */
  constructor(private readonly onLeave: () => void) {}

  get window(): BrowserWindow | undefined {
    return this.current?.window
  }

  get page(): WebContents | undefined {
    return this.window?.webContents
  }

  /** Loads the page, hidden. */
  prepare(): void {
    this.current ??= this.createWindow(getCursorDisplay())
  }

  handleReady(): void {
    this.current?.announceReady()
  }

  /** @param pass whose picture it was: that of an earlier capture may still be on its way */
  handleDrawn(pass: number): void {
    this.announceDrawn(pass)
  }

  /** Freezes the display under the pointer. False: something else came in between. */
  async bingo(): Promise<boolean> {
    const pass = ++this.passes
    this.holdsScreen = true
    try {
      return await this.freeze(pass)
    } catch (error) {
      if (pass === this.passes) throw error
      return false
    }
  }

  private async freeze(pass: number): Promise<boolean> {
    const isWanted = (): boolean => pass === this.passes
    // an open capture would be in its own picture
    if (this.window?.isVisible()) {
      this.leaveScreen()
      await setTimeout(HIDING_TIME)
    }
    const display = getCursorDisplay()
    const { window, isReady } = (this.current ??= this.createWindow(display))
    window.setBounds(boundsOf(display))
    const [picture] = await Promise.all([takePicture(display), answerOf(isReady)])
    if (!isWanted()) return false
    const isDrawn = new Promise<void>((resolve) => {
      this.announceDrawn = (drawn) => {
        if (drawn === pass) resolve()
      }
    })
    safeSendToWebContents(window.webContents, 'capture:image', display, picture, pass)
    // it appears complete: an empty one would already take clicks
    await answerOf(isDrawn)
    if (!isWanted()) return false
    this.cover(display)
    return true
  }

  /** Makes room for the result beside the user's other windows. */
  showPanel(): void {
    this.holdsScreen = false
    const { window } = this
    if (isFullScreenWindow) window?.setKiosk(false)
    window?.setBounds(panelOn(getCursorDisplay()))
    window?.setAlwaysOnTop(true, 'screen-saver')
  }

  /**
   * Takes the capture from the screen, though its page keeps the picture and the marks. What is returned ends it for good,
   * or brings it back; nothing comes back over a later capture.
   */
  setAside(): { end: () => void; bringBack: () => void } {
    const pass = ++this.passes
    const { display } = this
    this.holdsScreen = false
    this.leaveScreen()
    return {
      end: () => {
        if (pass === this.passes) this.endCapture()
      },
      bringBack: () => {
        if (pass !== this.passes || !display) return
        this.holdsScreen = true
        this.cover(display)
      },
    }
  }

  /** Whatever happens, nothing stays over the screen. */
  endCapture(): void {
    this.passes++
    this.holdsScreen = false
    const { page } = this
    this.leaveScreen()
    if (page && !page.isDestroyed()) safeSendToWebContents(page, 'capture:reset')
  }

  dispose(): void {
    this.passes++
    this.window?.destroy()
  }

  private cover(display: CaptureDisplay): void {
    const { window } = this
    if (!window) return
    this.display = display
    showOverFullScreen(window)
    window.setBounds(boundsOf(display)) // some systems place only what is seen
    window.setAlwaysOnTop(true, 'screen-saver')
    if (isFullScreenWindow) window.setKiosk(true)
    window.show()
    window.focus()
    window.webContents.focus()
  }

  private leaveScreen(): void {
    const { window } = this
    if (!window) return
    try {
      if (isFullScreenWindow) window.setKiosk(false)
      window.hide()
    } catch (error) {
      logger.error('Final window operation failed:', error)
      window.destroy()
    }
  }

  private createWindow(display: CaptureDisplay): CaptureWindow {
    const window = createWindow(
      {
        bridge: 'capture',
        role: 'none',
        endsWithSession: false,
        colours: 'transparent',
        small: 'tool',
        isMovable: true,
      },
      {
        title: 'screenshots',
        ...boundsOf(display),
        ...(process.platform === 'win32' && { type: 'toolbar' }),
        backgroundColor: '#00000000',
        resizable: isFullScreenWindow, // a window of a fixed size is refused the full screen
        minimizable: false,
        maximizable: false,
        fullscreenable: isFullScreenWindow,
        alwaysOnTop: true,
        roundedCorners: false,
        enableLargerThanScreen: true,
        acceptFirstMouse: true,
      },
    )
    const page = window.webContents
    page.setBackgroundThrottling(false) // hidden, it answers at once, too
    page.on('will-navigate', (event) => event.preventDefault())
    page.on('before-input-event', (event, { type, key, isComposing }) => {
      if (type !== 'keyDown' || isComposing || !/^Esc(ape)?$/.test(key)) return
      // the way out doesn't depend on the page
      event.preventDefault()
      this.onLeave()
    })
    page.on('unresponsive', () => window.destroy())
    window.once('closed', () => {
      if (this.window === window) this.current = undefined
      this.onLeave()
    })
    void loadRoute(window.webContents, 'screenshot')
    let announceReady = (): void => {}
    const isReady = new Promise<void>((resolve) => (announceReady = resolve))
    return { window, isReady, announceReady }
  }
}
