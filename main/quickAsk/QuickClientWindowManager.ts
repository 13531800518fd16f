/*
 * Keeps one small window on top of the others, made when it is first needed and then reused. Two
 * flags, expanded and chat mode, decide the size at the next showing, whether the page is sent
 * back to its initial state, and whether losing the focus hides the window. Methods fetch the
 * window through one getter that treats a destroyed one as absent, and delayed steps ask it again
 * when they run.
 */
import { type BrowserWindow, screen, type WebContents } from 'electron'
import { safeSendToWebContents } from '../messages'
import { silence } from '../speech/speech'
import { createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { centreOn, placeHigh, QUICK_CLIENT_SIZES } from './launcherPlace'

const { collapsed, expanded } = QUICK_CLIENT_SIZES
const BLUR_PATIENCE = 300
const SHRINK_DELAY = 300
const GREETING_DELAY = 100

/** The small window for a question in between. It is made once, and then only shown and hidden. */
export class QuickClientWindowManager {
  private quickClientWindow: BrowserWindow | undefined
  private isExpanded = false
  /** The page shows a conversation: it stays open when the user works elsewhere, and as it is when it is hidden. */
  private isInChatMode = false

  /** @param preparePage for every page that the window gets */
  constructor(private readonly preparePage: (page: WebContents) => void) {}

  getWindow(): BrowserWindow | undefined {
    return this.quickClientWindow?.isDestroyed() ? undefined : this.quickClientWindow
  }

  getPage(): WebContents | undefined {
    return this.getWindow()?.webContents
  }

  isVisible(): boolean {
    return this.getWindow()?.isVisible() ?? false
  }

  createQuickClientWindow(): void {
    const present = this.getWindow()
    if (present) return present.focus()
    const window = createWindow(
      {
        bridge: 'tab',
        role: 'quick_chat',
        endsWithSession: false,
        colours: 'transparent',
        small: 'tool',
        isMovable: true,
      },
      {
        ...collapsed,
        maxWidth: expanded.width,
        maxHeight: expanded.height,
        alwaysOnTop: true,
        resizable: false,
        minimizable: false,
        maximizable: false,
      },
    )
    // Must be set before the next call, which finds the window through this field.
    this.quickClientWindow = window
    this.repositionToCursorDisplay()
    // The flags describe the closed window. Left set, they would give the next one the expanded
    // size and keep the initial state from its page.
    window.on('closed', () => {
      this.quickClientWindow = undefined
      this.isExpanded = false
      this.isInChatMode = false
    })
    // Focus is judged 300 ms after the blur, so a window that has it back by then stays open.
    window.on('blur', () => setTimeout(() => this.hideUnlessNeeded(), BLUR_PATIENCE))
    // Comes before the load, so that what it sets up is in place when the route starts loading.
    this.preparePage(window.webContents)
    void loadRoute(window.webContents, 'quickclient')
  }

  show(): void {
    if (!this.getWindow()) this.createQuickClientWindow()
    const window = this.getWindow()
    if (!window) return
    this.repositionToCursorDisplay()
    window.show()
    window.focus()
    // An expanded window still holds what the user was doing, so its page is not reset.
    if (this.isExpanded) return
    setTimeout(() => {
      // the user may have asked meanwhile
      if (this.getWindow() && !this.isExpanded) safeSendToWebContents(window.webContents, 'quick-ask:initial-state')
    }, GREETING_DELAY)
  }

  hide(): void {
    const window = this.getWindow()
    if (window?.isVisible()) {
      window.hide()
      silence(window.webContents)
    }
    // Only the flag changes here; the bounds stay until the next show, which sets them to 550 by
    // 160. In chat mode the flag survives, and the window comes back expanded.
    if (!this.isInChatMode) this.isExpanded = false
  }

  expandWindow(): void {
    const window = this.getWindow()
    if (!window || this.isExpanded) return
    // Grows on the display where the window stands, not the one with the cursor. In a work area
    // 1000 high that starts at 0, the top is at floor((1000 - 600) / 3) = 133.
    window.setBounds(placeHigh(screen.getDisplayMatching(window.getBounds()), expanded))
    this.isExpanded = true
  }

  collapseWindow(): void {
    const window = this.getWindow()
    if (!window) return
    // The flag alone is not enough: after a hide it can be false while the window still measures
    // 550 by 600.
    const { width, height } = window.getBounds()
    if (!this.isExpanded && width === collapsed.width && height === collapsed.height) return
    window.setBounds(placeHigh(screen.getDisplayMatching(window.getBounds()), collapsed))
    this.isExpanded = false
  }

  collapseLater(): void {
    setTimeout(() => this.collapseWindow(), SHRINK_DELAY)
  }

  setChatMode(on: boolean): void {
    this.isInChatMode = on
  }

  private repositionToCursorDisplay(): void {
    const display = screen.getDisplayNearestPoint(screen.getCursorScreenPoint())
    this.getWindow()?.setBounds(centreOn(display, this.isExpanded ? expanded : collapsed))
  }

  private hideUnlessNeeded(): void {
    const window = this.getWindow()
    // Being expanded is enough to keep it open, even outside chat mode.
    if (window && !window.isFocused() && !this.isInChatMode && !this.isExpanded) this.hide()
  }
}
