/*
 * Ties a window to a page of its own. The constructor wraps the page in a WebContentsView, which
 * shares the host of the window's content view, and passes some of the page's events on as events
 * of the window. Their ends are bound together: a page that goes away destroys its window, and
 * destroy() closes the page, with isDestroyed() checks that stop the circle. An ordinary close
 * asks the page first, and the window goes only once the page has gone.
 */
import type { BrowserWindowConstructorOptions, LoadFileOptions, LoadURLOptions, Rectangle } from 'electron'
import { app } from '../app/app'
import { openWindow, WebContents } from '../contents/webContents'
import { shellEvent, type ShellEvent } from '../shellObject'
import type { NativeImage } from '../system/nativeImage'
import { BaseWindow } from './baseWindow'
import type { View } from './view'
import { WebContentsView } from './webContentsView'
import { windowOf } from './windowOf'

type Options = ConstructorParameters<typeof BaseWindow>[0] &
  Omit<BrowserWindowConstructorOptions, 'webPreferences' | 'parent'> & {
    webPreferences?: ConstructorParameters<typeof WebContents>[0]
    /** A page that another one has opened. */
    webContents?: WebContents
  }

/** A window with a page of its own, which lies below all views that are added to it. */
export class BrowserWindow extends BaseWindow {
  /**
   * Plain BaseWindows are left out here, so fromId gives null for the id of one, and
   * getFocusedWindow gives null while one has the focus.
   */
  static override getAllWindows = (): BrowserWindow[] =>
    BaseWindow.getAllWindows().filter((window) => window instanceof BrowserWindow)
  static override fromId = (id: number): BrowserWindow | null =>
    BrowserWindow.getAllWindows().find((window) => window.id === id) ?? null
  static override getFocusedWindow = (): BrowserWindow | null =>
    BrowserWindow.getAllWindows().find((window) => window.isFocused()) ?? null
  static fromWebContents = (contents: WebContents): BrowserWindow | null => {
    const window = windowOf(contents)
    return window instanceof BrowserWindow ? window : null
  }

  readonly ownView: WebContentsView
  readonly webContents: WebContents
  /** The page that had the keyboard before another window took it. */
  private lastFocused: WebContents | undefined

  constructor(options: Options = {}) {
    super(options)
    const transparent = options.transparent ?? false
    const { webContents, webPreferences } = options
    // transparent comes last, so the window's option wins over one in webPreferences, even as the
    // default false.
    this.ownView = new WebContentsView({ webContents, webPreferences: { ...webPreferences, transparent } })
    // ownView is no child of contentView and so has no parent to ask: without a host it would
    // count as hidden.
    this.ownView.host = this.contentView.host
    this.webContents = this.ownView.webContents
    this.layOut()
    this.webContents.once('dom-ready', () => this.emit('ready-to-show'))
    this.webContents.once('destroyed', () => {
      if (!this.isDestroyed()) this.destroy()
    })
    // The window's listeners hear of the title first; preventDefault on the shared event keeps the
    // old one.
    this.webContents.on('page-title-updated', (event: ShellEvent, title: string, explicit: boolean) => {
      this.emit('page-title-updated', event, title, explicit)
      if (!event.defaultPrevented) this.setTitle(title)
    })
    // Deferred until the running code is done, so that listeners get a fully constructed window.
    queueMicrotask(() => app.emit('browser-window-created', shellEvent(), this))
  }

  override get pages(): View[] {
    // While super() runs, ownView is still unset, whatever its type says.
    return this.ownView ? [this.ownView, this.contentView] : [this.contentView]
  }

  loadURL(url: string, options?: LoadURLOptions): Promise<void> {
    return this.webContents.loadURL(url, options)
  }

  loadFile(file: string, options?: LoadFileOptions): Promise<void> {
    return this.webContents.loadFile(file, options)
  }

  reload(): void {
    this.webContents.reload()
  }

  capturePage(area?: Rectangle): Promise<NativeImage> {
    return this.webContents.capturePage(area)
  }

  override focus(): void {
    const before = this.isFocused()
    super.focus()
    // In a window that was focused already, the keyboard stays with the page that has it.
    if (before || !this.isFocused()) return
    const { lastFocused } = this
    // The remembered page may since have gone or moved to another window; then the window's own
    // page gets the keyboard.
    const isThere = lastFocused && windowOf(lastFocused) === this
    ;(isThere ? lastFocused : this.webContents).focus()
  }

  override blur(): void {
    // Must be read before super.blur(), while the page still has the keyboard.
    const contents = WebContents.getFocusedWebContents()
    if (this.isFocused() && contents) this.lastFocused = contents
    super.blur()
  }

  focusOnWebView(): void {
    this.webContents.focus()
  }

  blurWebView(): void {
    this.webContents.blur()
  }

  /** Its page may have something to say to that, unless the whole application ends. */
  protected override leave(): void {
    if (app.isQuitting || this.webContents.isCrashed()) this.destroy()
    else this.webContents.close({ waitForBeforeUnload: true })
  }

  override destroy(): void {
    if (this.isDestroyed()) return
    // Comes before the page is closed, so that the 'destroyed' listener finds the window already
    // destroyed.
    super.destroy()
    this.ownView.host = null
    if (!this.webContents.isDestroyed()) this.webContents.close()
  }
}

/** Pages whose popups the host allows get a window of their own. */
export function openAllowedWindows(): void {
  app.on('web-contents-created', (_event: ShellEvent, contents: WebContents) =>
    contents.on(openWindow, (url: string, options: Options) => {
      const window = new BrowserWindow(options)
      contents.emit('did-create-window', window, {
        url,
        frameName: '',
        options,
        disposition: 'new-window',
      })
    }),
  )
}
