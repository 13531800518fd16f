/*
 * Runs a screen capture from the menu or shortcut to its outcome: copied, saved, handed to the
 * assistant or cancelled. Screenshots owns the window and the picture; this class decides what
 * follows and reports one result through settleCapture. Work that may fail first sets the capture
 * aside, so the screen is free, and then either ends it or brings it back with its marks. A timer
 * takes the picture anew when the pointer changes displays, and it has to stop as soon as the user
 * has chosen an action.
 */
import { writeFile } from 'node:fs/promises'
import { dialog, screen, systemPreferences } from 'electron'
import type { CaptureAskOptions } from '../../shared/channels/capture'
import { writeClipboardImage } from '../clipboard/copyImage'
import { logger } from '../log/logger'
import { getBrowserManager } from '../mainWindow/accessors'
import { showDeskWindow } from '../mainWindow/bringForward'
import { safeSendToWebContents } from '../messages'
import { isMac } from '../platform'
import { createCaptureResultTracker } from '../statistics'
import { mainStore } from '../store/mainStore'
import { ensureDeskAndGetActiveView } from '../tabs/deskRequests'
import { ensureDeskAndSendUploadInActiveTab } from '../tabs/openRequests'
import { sendToHomePage } from '../workbench/homePage'
import { fileNameAt } from './captureRules'
import { getCursorDisplay, Screenshots } from './Screenshots'
import { takeMonitorAt } from './takePicture'

/**
 * Milliseconds between two looks at which display the pointer is on.
 */
const WATCH_INTERVAL = 100

const SCREENSHOT_OPERATION_LABELS = {
  OPERATION_ASK: '问问Ondrel',
  OPERATION_OCR: '提取',
  OPERATION_TRANSLATE: '翻译',
  OPERATION_ANALYSIS: '理解',
}

/** What becomes of captures. */
export class ScreenshotController {
  /**
   * Escape in the capture window and the closing of that window both arrive here as a
   * cancellation.
   */
  readonly screenshots = new Screenshots(() => this.cancel())
  /** Takes the first outcome of a capture. */
  private settleCapture: ReturnType<typeof createCaptureResultTracker> | undefined
  private screenInterval: NodeJS.Timeout | undefined
  /** The user is choosing a file. */
  private isSaving = false

  /**
   * Does nothing while a file is being chosen, since a new picture would replace the one about to
   * be saved. Otherwise a capture that is still undecided counts as cancelled before its tracker
   * is replaced.
   */
  bootCapture(entry: 'menu' | 'shortcut' = 'menu'): void {
    if (this.isSaving) return
    this.settleCapture?.('cancelled')
    this.settleCapture = createCaptureResultTracker(entry)
    if (isMac && systemPreferences.getMediaAccessStatus('screen') === 'denied') {
      this.settleCapture('denied')
      // the system offers its settings to whoever tries
      takeMonitorAt({ x: 0, y: 0 }).catch((error: unknown) => logger.info('The screen may not be recorded:', error))
      void this.tellFailure('没有录制屏幕的权限', '请在系统设置的“隐私与安全性”中，允许 BranticOndrel 录制屏幕。')
      return
    }
    this.startScreenMonitor()
    void this.capture()
  }

  /**
   * Settles before ending, so that the outcome is on record when the window goes.
   */
  cancel(): void {
    this.settleCapture?.('cancelled')
    this.end()
  }

  async copy(image: Uint8Array): Promise<void> {
    // the next capture may begin meanwhile
    const settle = this.settleCapture
    // From here on a later capture wins. If setting aside makes pass 4 and a new capture makes
    // pass 5, both end and bringBack of this one do nothing.
    const capture = this.setAside()
    this.count('复制')
    try {
      await writeClipboardImage(Buffer.from(image))
      settle?.('success')
      capture.end()
    } catch (error) {
      logger.error('Screenshot clipboard write failed', error)
      settle?.('failed')
      // Waits until the message is dismissed, because the capture that comes back covers the whole
      // display.
      await this.tellFailure('没能复制截图')
      capture.bringBack()
    }
  }

  /** The capture stays open until a file is chosen. */
  async save(image: Uint8Array): Promise<void> {
    const { window } = this.screenshots
    if (!window || this.isSaving) return
    // With the timer running, moving the pointer to another display during the dialog would
    // replace the picture.
    this.clearScreenInterval()
    this.isSaving = true
    // The capture window lies above everything else and could hide the file dialog.
    window.setAlwaysOnTop(false)
    const { canceled, filePath } = await dialog
      .showSaveDialog(window, {
        defaultPath: fileNameAt(new Date()),
        filters: [
          { name: 'Image (png)', extensions: ['png'] },
          { name: 'All Files', extensions: ['*'] },
        ],
      })
      .finally(() => (this.isSaving = false))
    // The window may have been closed while the dialog was open.
    if (!window.isDestroyed()) window.setAlwaysOnTop(true, 'screen-saver')
    // Without a file the window is left as it is, so the user can still copy the picture or try
    // again.
    if (canceled || !filePath) return this.settleCapture?.('cancelled')
    const settle = this.settleCapture
    const capture = this.setAside()
    try {
      await writeFile(filePath, image)
      settle?.('success')
      capture.end()
    } catch (error) {
      logger.error('The screenshot could not be saved:', error)
      settle?.('failed')
      await this.tellFailure('没能保存截图')
      capture.bringBack()
    }
  }

  /**
   * Text for the desk goes first, because OPERATION_CLIENT has no label to count. Signed in, a
   * question takes the picture to the desk, while the other operations shrink the capture window
   * to a panel for the result. Signed out, the user is told to sign in, and only a question gets
   * its capture back.
   */
  async ask(image: Uint8Array, { type, data = '' }: CaptureAskOptions): Promise<void> {
    this.clearScreenInterval()
    // An empty image counts as a failed capture, whatever is asked about it.
    this.settleCapture?.(image.length > 0 ? 'success' : 'failed')
    if (type === 'OPERATION_CLIENT') return this.askOnDesk(data)
    this.count(SCREENSHOT_OPERATION_LABELS[type])
    const isSignedIn = Boolean(mainStore.get('ssoSessionId'))
    if (isSignedIn) return type === 'OPERATION_ASK' ? this.attachOnDesk(image) : this.screenshots.showPanel()
    const capture = this.setAside()
    await this.tellFailure('还没有登录', `登录后就能使用“${SCREENSHOT_OPERATION_LABELS[type]}”。`)
    if (type === 'OPERATION_ASK') capture.bringBack() // to be saved or copied
    else capture.end()
  }

  /**
   * Leaves the outcome unsettled; whoever calls this has to settle it first where one is due.
   */
  end(): void {
    this.clearScreenInterval()
    this.screenshots.endCapture()
  }

  /** The user goes on at once. Nothing that they have marked is lost when the rest fails. */
  private setAside(): ReturnType<Screenshots['setAside']> {
    this.clearScreenInterval()
    return this.screenshots.setAside()
  }

  /**
   * Destroying an existing window fires its closed event, which leads back through cancel and
   * settles an undecided capture.
   */
  dispose(): void {
    this.clearScreenInterval()
    this.screenshots.dispose()
  }

  /**
   * Also run by the timer, without a new tracker, so a capture that moves across displays still
   * has one outcome. A picture overtaken by a later pass makes bingo answer false instead of
   * throwing, so only the current pass gets to the failure below.
   */
  private async capture(): Promise<void> {
    try {
      await this.screenshots.bingo()
    } catch (error) {
      logger.error('Error in bootCapture:', error)
      this.settleCapture?.('failed')
      this.end()
      void this.tellFailure('没能截取屏幕')
    }
  }

  /**
   * The capture is kept aside until the upload has succeeded; otherwise it returns after the
   * message.
   */
  private async attachOnDesk(image: Uint8Array): Promise<void> {
    const manager = getBrowserManager()
    if (!manager) return this.end()
    const capture = this.setAside()
    showDeskWindow()
    const file = {
      buffer: new Uint8Array(image),
      fileName: `屏幕截图${Date.now()}.png`,
      fileExt: 'png',
      type: 'OCR',
      fileType: 'image/png',
      uid: Date.now(),
    }
    const { success } = await ensureDeskAndSendUploadInActiveTab(manager, [file])
    if (success) return capture.end()
    await this.tellFailure('没能把截图交给对话')
    capture.bringBack()
  }

  /**
   * Only the text is needed here, so the capture ends for good before the desk is looked up.
   */
  private async askOnDesk(text: string): Promise<void> {
    this.end()
    showDeskWindow()
    const manager = getBrowserManager()
    const desk = manager && (await ensureDeskAndGetActiveView(manager))
    if (desk) safeSendToWebContents(desk.webContents, 'desk:prompt', text)
    else void this.tellFailure('没能把文字交给对话')
  }

  /** The capture follows the pointer to other displays. */
  private startScreenMonitor(): void {
    this.clearScreenInterval()
    if (screen.getAllDisplays().length < 2) return
    // The caller takes the first picture itself, so the timer starts from the display under the
    // pointer now.
    let { id } = getCursorDisplay()
    this.screenInterval = setInterval(() => {
      const now = getCursorDisplay().id
      if (now === id) return
      // Set before the capture starts: going from display 1 to 2 takes one picture, and the next
      // tick finds 2 unchanged.
      id = now
      void this.capture()
    }, WATCH_INTERVAL)
  }

  private clearScreenInterval(): void {
    clearInterval(this.screenInterval)
  }

  private count(type: string): void {
    sendToHomePage('telemetry:event', { eid: 'screenshot_tools_click', params: { type }, mid: 'screenshot_page' })
  }

  /**
   * Resolves once the user has closed the box, which lets callers wait before they cover the
   * screen again.
   */
  private async tellFailure(message: string, detail = '请重试。'): Promise<void> {
    await dialog.showMessageBox({ type: 'warning', message, detail, buttons: ['知道了'] })
  }
}
