import { join } from 'node:path'
import { app, type BrowserWindow, screen, type WebContents, type WebContentsView } from 'electron'
import { isInternalPage } from '../../shared/pageProgram'
import { logger } from '../log/logger'
import { JsonStore } from '../store/jsonStore'
import type { BrowserManager } from '../tabs/BrowserManager'
import { followPageKeys } from '../tabs/pageControls'
import type { AiChatManager } from './AiChatManager'
import { clampWidth, DEFAULT_WIDTH, layOut } from './layout'
import { openPanelLinksAsTabs } from './panelLinks'

const LAYOUT_DELAY = 100
const FRAME = 16
/** While the user drags the edge, a width comes with every move of the pointer. */
const SAVE_DELAY = 300

/** Decides whether the side panel shows, and places it and the active tab. */
export class LayoutManager {
  private readonly aiChatWidthStore = new JsonStore(join(app.getPath('userData'), 'ai-chat-preferences.json'))
  private customAiChatWidth: number
  /** Kept while own pages hide the panel; every start begins without it. */
  private userAiChatPreference = false
  /** A video in it, for instance, fills the whole screen. */
  private fullScreenPage: WebContents | undefined
  private isUpdating = false
  private lastResize = 0
  private saving: NodeJS.Timeout | undefined

  constructor(
    private readonly mainWindow: BrowserWindow,
    private readonly browserManager: BrowserManager,
    private readonly aiChatManager: AiChatManager,
  ) {
    const width = this.aiChatWidthStore.get('width')
    this.customAiChatWidth = typeof width === 'number' ? width : DEFAULT_WIDTH
    browserManager.on('created', ({ page }) => this.followFullScreen(page))
    browserManager.on('activated', () => this.applyCurrentLayout())
    browserManager.on('moved', () => this.adjustLayout())
    browserManager.on('focusNext', (from) => this.focusNextPart(from))
    openPanelLinksAsTabs(browserManager, aiChatManager.getView().webContents)
    followPageKeys(browserManager, aiChatManager.getView().webContents)
    mainWindow.on('resize', () => this.handleResize())
    mainWindow.on('show', () => this.handleReturn())
    mainWindow.on('restore', () => this.handleReturn())
  }

  handleAiChatToggle(isWanted: boolean): void {
    this.userAiChatPreference = isWanted
    if (isWanted) this.aiChatManager.show()
    else this.aiChatManager.hide()
    this.applyCurrentLayout()
    const view = this.aiChatManager.getVisibility()
      ? this.aiChatManager.getView()
      : this.browserManager.getActiveTab()?.view
    view?.webContents.focus()
  }

  /** Shows the panel, as far as the active tab allows it. */
  openAiChat(): void {
    if (!this.getAiChatVisibility()) this.handleAiChatToggle(true)
  }

  /** Answers whether the user wants the panel now; own pages hide it all the same. */
  toggleAIChat(): boolean {
    this.handleAiChatToggle(!this.userAiChatPreference)
    return this.userAiChatPreference
  }

  getAiChatVisibility(): boolean {
    return this.aiChatManager.getVisibility()
  }

  getPanelView(): WebContentsView {
    return this.aiChatManager.getView()
  }

  /** Outside sites may ask for a width as well, so anything can come. */
  setAiChatWidth(width: unknown): void {
    const wanted = clampWidth(width)
    if (wanted === undefined || Math.abs(wanted - this.customAiChatWidth) < 1) return
    this.customAiChatWidth = wanted
    this.applyCurrentLayout()
    clearTimeout(this.saving)
    this.saving = setTimeout(() => this.saveWidth(wanted), SAVE_DELAY)
  }

  /** @param grip where in the panel the user holds its edge, in pixels */
  dragEdge(grip: number): void {
    const { x, width } = this.mainWindow.getContentBounds()
    this.setAiChatWidth(x + width - screen.getCursorScreenPoint().x + grip)
  }

  /** Lays out once for all the requests of a tenth of a second, as it stands at its end. */
  adjustLayout(): void {
    if (this.isUpdating) return
    this.isUpdating = true
    setTimeout(() => {
      this.isUpdating = false
      this.applyCurrentLayout()
    }, LAYOUT_DELAY)
  }

  applyCurrentLayout(): void {
    if (this.mainWindow.isDestroyed()) return
    const tab = this.browserManager.getActiveTab()
    const fillsWindow = tab !== undefined && tab.page === this.fullScreenPage
    const shows = this.userAiChatPreference && !fillsWindow && !(tab && isInternalPage(tab.url))
    if (shows !== this.aiChatManager.getVisibility()) {
      if (shows) this.aiChatManager.show()
      else this.aiChatManager.hide()
    }
    const { width, height } = this.mainWindow.getContentBounds()
    const places = layOut({ width, height }, shows ? this.customAiChatWidth : 0)
    this.browserManager.setBounds(fillsWindow ? { x: 0, y: 0, width, height } : places.tab)
    if (shows) this.aiChatManager.setBounds(places.panel)
  }

  /** Follows the edge of the window at once; the last event of a drag may come too early, so there is one more layout. */
  private handleResize(): void {
    const now = performance.now()
    if (now - this.lastResize >= FRAME) {
      this.lastResize = now
      this.applyCurrentLayout()
    }
    this.adjustLayout()
  }

  private followFullScreen(page: WebContents): void {
    const follow = (fullScreenPage: WebContents | undefined): void => {
      this.fullScreenPage = fullScreenPage
      this.applyCurrentLayout()
    }
    page.on('enter-html-full-screen', () => follow(page))
    page.on('leave-html-full-screen', () => follow(undefined))
  }

  /** A view may stay blank after its window was hidden, until it is attached again. */
  private handleReturn(): void {
    setTimeout(() => {
      if (this.mainWindow.isDestroyed()) return
      this.browserManager.activateTab(this.browserManager.getActiveTabId())
      this.applyCurrentLayout()
    }, LAYOUT_DELAY)
  }

  /** The tabulator key stays within a page: F6 leads round the title bar, the tab and the side panel. */
  private focusNextPart(from: WebContents): void {
    const panel = this.getAiChatVisibility() ? this.getPanelView() : undefined
    const parts = [this.mainWindow, this.browserManager.getActiveTab()?.view, panel]
    const pages = parts.flatMap((part) => part?.webContents ?? [])
    pages[(pages.indexOf(from) + 1) % pages.length]?.focus()
    this.browserManager.emit('placed') // what covers a tab takes the focus from it
  }

  private saveWidth(width: number): void {
    try {
      this.aiChatWidthStore.set('width', width)
    } catch (error) {
      logger.warn('Failed to save the width of the side panel:', error)
    }
  }
}
