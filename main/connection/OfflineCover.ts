import type { WebContentsView } from 'electron'
import { createView, pageOf } from '../windows/createView'
import type { BrowserManager } from '../tabs/BrowserManager'
import type { BrowserTab } from '../tabs/BrowserTab'
import { followPageKeys } from '../tabs/pageControls'
import { loadRoute } from '../windows/loadRoute'

/** The offline page, laid over a tab's view. The page below goes on living, with all that was typed there. */
export class OfflineCover {
  private cover: WebContentsView | undefined
  private isLoaded = false
  private tab: BrowserTab | undefined

  constructor(private readonly tabs: BrowserManager) {}

  /** To be called again whenever the view changes its place or another one is shown. */
  show(tab: BrowserTab): void {
    this.tab = tab
    this.cover ??= this.createCover()
    if (this.isLoaded) this.place(this.cover, tab)
  }

  hide(): void {
    const { cover, tab } = this
    if (!cover) return
    this.cover = this.tab = undefined
    this.isLoaded = false
    const page = pageOf(cover)
    if (!page) return
    if (page.isFocused()) pageOf(tab?.view)?.focus()
    const { mainWindow } = this.tabs
    if (!mainWindow.isDestroyed()) mainWindow.contentView.removeChildView(cover)
    page.close()
  }

  private place(cover: WebContentsView, { view }: BrowserTab): void {
    const { contentView } = this.tabs.mainWindow
    cover.setBounds(view.getBounds())
    if (contentView.children.at(-1) !== cover) contentView.addChildView(cover)
    // nobody should type into a page that can't be seen
    if (pageOf(view)?.isFocused()) cover.webContents.focus()
  }

  private createCover(): WebContentsView {
    const cover = createView(this.tabs.mainWindow, { role: 'none' })
    followPageKeys(this.tabs, cover.webContents)
    void loadRoute(cover.webContents, 'offline').finally(() => {
      if (this.cover !== cover || !this.tab) return
      this.isLoaded = true
      // keys may have been pressed meanwhile
      if (this.tabs.isOffline(this.tab)) this.place(cover, this.tab)
    })
    return cover
  }
}
