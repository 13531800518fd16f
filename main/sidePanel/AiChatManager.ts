/*
 * Owns the side panel's view: creates it within the main window, loads its page once, and keeps
 * whether it counts as visible. Showing and hiding go through one private setter, which also
 * informs the statistics and the main window's page. The place of the panel comes from the caller
 * through `setBounds`.
 */
import type { BrowserWindow, Rectangle, WebContentsView } from 'electron'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { silence } from '../speech/speech'
import { scheduleForegroundUpdate } from '../statistics'
import { endHang } from '../tabs/hangingPages'
import { createView, pageOf } from '../windows/createView'
import { loadRoute } from '../windows/loadRoute'

/**
 * Drawn as a fixed overlay, so the line takes no width from the page's own layout; the grey is
 * used where the page doesn't define `--ui-border`.
 */
const LEFT_BORDER = `body::before {
  content: '';
  position: fixed;
  inset: 0 auto 0 0;
  width: 1px;
  height: 100vh;
  background: var(--ui-border, #cccccc);
  z-index: 9999;
}`

/** The side panel's view, which shows the page program's own panel page. */
export class AiChatManager {
  private readonly chatView: WebContentsView
  private isVisible = false
  /**
   * Keeps the promise, not a flag: a second caller waits for the same load instead of starting
   * another.
   */
  private loaded: Promise<void> | undefined

  constructor(private readonly mainWindow: BrowserWindow) {
    this.chatView = this.createChatView()
  }

  /** Nobody sees the panel at first, and its page would keep the desk waiting. Answers when it is there. */
  load(): Promise<void> {
    this.loaded ??= loadRoute(this.chatView.webContents, 'ai-chat-manager')
    return this.loaded
  }

  setBounds(bounds: Rectangle): void {
    this.chatView.setBounds(bounds)
  }

  /** The next layout gives the panel its place. */
  show(): void {
    void this.load()
    this.setVisible(true)
  }

  hide(): void {
    // An empty rectangle takes the panel off the screen while the view stays attached and its page
    // loaded; after `show` it needs new bounds to be seen.
    this.chatView.setBounds({ x: 0, y: 0, width: 0, height: 0 })
    this.setVisible(false)
    silence(this.chatView.webContents)
  }

  getVisibility(): boolean {
    return this.isVisible
  }

  getView(): WebContentsView {
    return this.chatView
  }

  cleanup(): void {
    pageOf(this.chatView)?.close()
  }

  private setVisible(isVisible: boolean): void {
    // Set before the two calls below, so that anything asking `isVisible` meanwhile gets the new
    // state.
    this.isVisible = isVisible
    void scheduleForegroundUpdate()
    safeSendToWebContents(this.mainWindow.webContents, 'side-panel:visibility', isVisible)
  }

  private createChatView(): WebContentsView {
    // Passed as a function because visibility changes after the view is made; a plain value would
    // stay false.
    const view = createView(this.mainWindow, { role: 'assistant_panel', isVisible: () => this.isVisible })
    const page = view.webContents
    // Inserted styles go with their document, so each finished load needs them again.
    page.on('did-finish-load', () => {
      page.insertCSS(LEFT_BORDER).catch((error: unknown) => logger.warn('Failed to insert CSS:', error))
    })
    page.on('unresponsive', () => void endHang(page))
    this.mainWindow.contentView.addChildView(view)
    return view
  }
}
