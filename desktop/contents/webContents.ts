/*
 * Gives the host one object for each page and carries traffic both ways. Chromium's events enter
 * through handlePageEvent and pass a list of handlers in order, which update the state and emit
 * the shell's events; the host's calls go out as commands to the Page or as messages to its bridge
 * world. Questions such as getURL are answered at once from the state, without asking Chromium.
 * All instances share a register by id and one focus, and handleGone takes a page out of both when
 * it ends.
 */
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { format } from 'node:url'
import type {
  CloseOpts,
  LoadFileOptions,
  LoadURLOptions,
  Rectangle,
  WebPreferences,
  WebSource,
  WindowOpenHandlerResponse,
} from 'electron'
import { app } from '../app/app'
import { handleEvent, type EventHandlers } from '../chromium/protocol'
import type { HostMessage } from '../inside/parameters'
import { pack } from '../inside/values'
import { IpcMain } from '../ipcMain'
import { fetchDownload } from '../session/downloads'
import { offerToSystem } from '../session/otherPrograms'
import { Session } from '../session/session'
import { refuseCalls, shellEvent, ShellObject } from '../shellObject'
import { clipboardEvents } from '../system/clipboard'
import { NativeImage } from '../system/nativeImage'
import { copyImageAt } from './copyImage'
import { printDeveloperTools } from './developerTools'
import { runInPage, runInWorld } from './execution'
import { Hangs } from './hangs'
import { AWAIT_FRAMES, InnerFrames } from './innerFrames'
import { loadAddress } from './loading'
import { NavigationGuard } from './navigationGuard'
import { NavigationHistory } from './navigationHistory'
import { Page } from './page'
import { answerPageDialogs } from './pageDialogs'
import { translatePageEvents } from './pageEvents'
import { receivePageMessages } from './pageMessages'
import { pageScripts } from './pageScripts'
import { newPageState } from './pageState'
import { holdBack, Popups } from './popups'
import { addStyles, newStyleKey, removeStyles } from './styles'
import { Surface } from './surface'
import type { Popup } from './targets'
import { WebFrameMain } from './webFrameMain'

/**
 * The session is this program's own class instead of Electron's, and transparent is handed on to
 * the surface.
 */
type Preferences = Omit<WebPreferences, 'session'> & { session?: Session; transparent?: boolean }

/**
 * Filled in the constructor and emptied in handleGone, so a page that is gone can't be found by
 * its id any more.
 */
const contentsById = new Map<number, WebContents>()
/** Each zoom level is 1.2 times the one before. */
const ZOOM_LEVEL = 1.2
/**
 * Raised before use: the first page gets 1, and no number is given twice.
 */
let lastId = 0
/**
 * At most one page has the focus; null when none has.
 */
const focus: { contents: WebContents | null } = { contents: null }

/** Emitted when the host lets a page open a window and doesn't make it itself. */
export const openWindow = Symbol('open window')

/** One page as the host sees it. What it may ask at any time lies in `state`; the page itself is Chromium's. */
export class WebContents extends ShellObject {
  static getAllWebContents = (): WebContents[] => [...contentsById.values()]
  static fromId = (id: number): WebContents | undefined => contentsById.get(id)
  static getFocusedWebContents = (): WebContents | null => focus.contents

  readonly id = ++lastId
  readonly session: Session
  readonly ipc = new IpcMain()
  readonly state = newPageState()
  readonly page: Page
  readonly requests
  readonly innerFrames: InnerFrames
  readonly navigationHistory: NavigationHistory
  readonly surface: Surface
  readonly bridgeScript: string | undefined
  /**
   * Stands in until the first document reports; replaceFrame then puts another in its place, so
   * nobody should hold on to it across navigations.
   */
  mainFrame = new WebFrameMain(this)
  backgroundThrottling: boolean

  private userAgent: string
  private audioMuted = false
  private destroyed = false
  private readonly popups = new Popups(
    () => this.state.url,
    (popup, url, answer) => this.openPopup(popup, url, answer),
  )
  private readonly navigations = new NavigationGuard(this)
  private readonly eventHandlers: EventHandlers[]
  private readonly hangs: Hangs

  /** @param popup a page that Chromium has made because another one opened it; else it makes a new one. */
  constructor(preferences: Preferences = {}, popup?: Popup) {
    super()
    this.session = preferences.session ?? Session.fromPartition(preferences.partition ?? '')
    this.bridgeScript = preferences.preload
    this.backgroundThrottling = preferences.backgroundThrottling ?? true
    // The surface gets a function, because the page is made only further down.
    this.surface = new Surface(() => this.page, preferences.zoomFactor ?? 1, preferences.transparent ?? false)
    this.userAgent = this.session.getUserAgent()
    this.requests = this.session.attach(this)
    contentsById.set(this.id, this)
    this.page = new Page(
      {
        browserContext: () => this.session.contextId(),
        // The bridge script is read when the page asks for its scripts, not when the preferences
        // arrive.
        scripts: (page) => pageScripts(page, this.readBridgeScript(), preferences.additionalArguments ?? []),
        // These callbacks use this.page, so they can run only after the constructor has assigned
        // it. Applying the surface here matters, as changes made before the page had a target were
        // kept but not sent.
        prepare: () => [
          this.requests.intercept(),
          this.page.sendNow('Target.setAutoAttach', AWAIT_FRAMES),
          ...this.surface.apply(),
        ],
        onEvent: (name, details) => this.handlePageEvent(name, details),
        onGone: () => this.handleGone(),
      },
      popup,
    )
    this.navigationHistory = new NavigationHistory(this.page)
    // Shared by the page itself and its inner frames, since a link or a new window may be asked
    // for in either.
    const ofAnyFrame: EventHandlers = {
      ...this.popups.handlers,
      'Network.requestWillBeSent': (request) => void offerToSystem(this, request),
    }
    // Inner frames get the same worlds, but neither the host's bridge script nor its further
    // arguments.
    this.innerFrames = new InnerFrames(this, () => pageScripts(this.page, undefined, []), ofAnyFrame)
    // A list rather than one merged object, where handlers of the same name would replace each
    // other. Order counts: for Log.entryAdded the popups first drop a refused window, then the
    // host gets its console message.
    this.eventHandlers = [
      this.innerFrames.handlers,
      ofAnyFrame,
      translatePageEvents(this, this.state),
      receivePageMessages(this, this.state),
      this.requests.handlers,
      answerPageDialogs(this, preferences),
      {
        'Page.frameRequestedNavigation': ({ frameId, url, disposition }) => {
          // Other dispositions, such as a new tab, are dealt with by the popups.
          if (frameId === this.page.targetId && disposition === 'currentTab') this.navigations.announce(url)
        },
      },
    ]
    this.hangs = new Hangs(this)
    // Node emits "newListener" before the listener is added. Asked at once, listenerCount could
    // still be 0 and the page would not be told to watch its keys, so the question waits for a
    // microtask.
    this.on('newListener', (name) => {
      if (name === 'before-input-event') queueMicrotask(() => this.introduceBridge())
    })
    // Put off until the running code is through, so that whoever made this object has it in hand
    // before the app's listeners hear of it.
    queueMicrotask(() => app.emit('web-contents-created', shellEvent(), this))
  }

  // events
  private async handlePageEvent(name: string, details: unknown): Promise<void> {
    if (this.destroyed) return
    // Each handler is awaited before the next one starts, so a later one finds the state that an
    // earlier one has finished with.
    for (const handlers of this.eventHandlers) await handleEvent(handlers, name, details)
  }

  /** Hears the events of the page as Chromium tells them; answers how to stop. */
  listenToPage(handlers: EventHandlers): () => void {
    // Added at the end: by then the handlers above have brought the state up to date.
    this.eventHandlers.push(handlers)
    return () => void this.eventHandlers.splice(this.eventHandlers.indexOf(handlers), 1)
  }

  private handleGone(): void {
    if (this.destroyed) return
    // Set before anything is emitted, so that listeners of "destroyed" already get true from
    // isDestroyed, and a second call does nothing.
    this.destroyed = true
    this.mainFrame.detached = true
    contentsById.delete(this.id)
    if (focus.contents === this) focus.contents = null
    refuseCalls(this)
    this.emit('destroyed')
  }

  /** What the bridge world of each document must know. */
  introduceBridge(): void {
    // Runs after each hello, as a new document knows nothing of what was told to the one before,
    // and again when a key listener is added.
    this.tellBridge({ type: 'zoom', factor: this.surface.zoomFactor })
    // pages ask about each key only when somebody listens
    this.tellBridge({ type: 'watch-keys', wanted: this.listenerCount('before-input-event') > 0 })
  }

  private tellBridge(message: HostMessage): void {
    // Messages are dropped, not queued, while there is no bridge world: before the first hello and
    // after a crash.
    if (this.state.bridgeWorld) void this.page.deliver(this.state.bridgeWorld, message)
  }

  private readBridgeScript(): string | undefined {
    if (!this.bridgeScript) return undefined
    try {
      return readFileSync(this.bridgeScript, 'utf8')
    } catch (error) {
      // A script that can't be read doesn't stop the page. It loads without one, and the host
      // hears of it by event and on the console.
      console.error(`Unable to load preload script: ${this.bridgeScript}`, error)
      this.emit('preload-error', shellEvent(), this.bridgeScript, error)
      return undefined
    }
  }

  /** A new document has a new frame. */
  replaceFrame(frame: WebFrameMain): void {
    // The host may still hold the old frame, and can tell by this mark that its document is gone.
    this.mainFrame.detached = true
    this.mainFrame = frame
  }

  mayNavigate(url: string, isRedirect: boolean): boolean {
    return this.navigations.mayGo(url, isRedirect)
  }

  async answerPopup(popup: Popup): Promise<void> {
    // Must come before any waiting: it collects the popup's events and holds its requests while
    // the host makes up its mind.
    holdBack(popup)
    // its features are told by an event that may still wait
    await this.page.settled()
    await this.popups.answer(popup)
  }

  /**
   * With a popup, Chromium's page is taken over and loads by itself. Without one, as for a link
   * pressed with the wheel, a new page is made here and has to be led to the address.
   */
  private openPopup(
    popup: Popup | undefined,
    url: string,
    { createWindow, outlivesOpener, overrideBrowserWindowOptions }: WindowOpenHandlerResponse,
  ): void {
    // as on the real shell, whoever makes the window then loads its page, too
    if (!popup && createWindow) return void createWindow({ ...overrideBrowserWindowOptions })
    const preferences = overrideBrowserWindowOptions?.webPreferences as Preferences | undefined
    // The popup shares its opener's session unless the host's preferences name another.
    const webContents = new WebContents({ session: this.session, ...preferences }, popup)
    if (!popup) webContents.loadURL(url, { httpReferrer: this.state.url }).catch(() => {}) // its events tell the host
    const options = { ...overrideBrowserWindowOptions, webContents }
    const end = (): void => {
      // The popup may have been closed long before its opener.
      if (!webContents.isDestroyed()) webContents.close()
    }
    if (!outlivesOpener) this.once('destroyed', end)
    // Without a function of the host's the window is left to whoever listens for this symbol.
    if (!createWindow) return void this.emit(openWindow, url, options)
    // The host's function has to build its window around the webContents in the options. Another
    // one would leave this page without a window.
    if ((createWindow(options as never) as unknown) !== webContents)
      throw new Error(
        'Invalid webContents. Created window should be connected to webContents passed with options object.',
      )
  }

  // loading
  loadURL(url: string, { httpReferrer, userAgent, ...others }: LoadURLOptions = {}): Promise<void> {
    // Checked before anything changes, and thrown at once instead of rejecting the promise. For {
    // extraHeaders: 'a' } the error names "extraHeaders"; of several unknown options it names the
    // first.
    const [unknown] = Object.keys(others)
    if (unknown) throw new Error(`The stand-in's loadURL can't do "${unknown}" yet`)
    // It stays in force for later loads, too.
    if (userAgent) this.setUserAgent(userAgent)
    return loadAddress(this, url, typeof httpReferrer === 'string' ? httpReferrer : httpReferrer?.url)
  }

  loadFile(file: string, { query, search, hash }: LoadFileOptions = {}): Promise<void> {
    // as the real shell does it: "%", "[" and others stay as they are, other than in `pathToFileURL`
    const pathname = resolve(app.getAppPath(), file)
    return loadAddress(this, format({ protocol: 'file', slashes: true, pathname, query, search, hash }))
  }

  reload(): void {
    this.page.tell('Page.reload')
  }

  reloadIgnoringCache(): void {
    this.page.tell('Page.reload', { ignoreCache: true })
  }

  stop(): void {
    // at once: a popup is ready only when it has its first document
    if (this.page.targetId) this.page.sendNow('Page.stopLoading').catch(() => {}) // closed meanwhile
  }

  downloadURL(url: string, options?: { headers?: Record<string, string> }): void {
    void fetchDownload(this.session, url, options?.headers, { contents: this, frame: this.mainFrame, origin: '' })
  }

  /**
   * The pending address wins until Page.frameNavigated empties it.
   */
  getURL = (): string => this.state.pendingUrl || this.state.url
  getTitle = (): string => this.state.title
  isLoading = (): boolean => this.state.loading
  isLoadingMainFrame = (): boolean => this.state.loading
  /**
   * A new navigation of the main frame sets the code to -1, and its response replaces it. With a
   * 200 there, this is false though the page may still be loading.
   */
  isWaitingForResponse = (): boolean => this.state.loading && this.state.status.code === -1
  isCrashed = (): boolean => this.state.crashed
  isDestroyed = (): boolean => this.destroyed
  getType = () => 'window' as const
  getProcessId = (): number => this.mainFrame.processId
  getOSProcessId = (): number => 0

  setWindowOpenHandler(handler: Popups['decide']): void {
    // Replaces the first handler, which allows every window.
    this.popups.decide = handler
  }

  // talking to the page
  send(channel: string, ...values: unknown[]): void {
    pack(values) // what can't be sent is refused here, where the caller sees it
    this.tellBridge({ type: 'message', channel, values })
  }

  async executeJavaScript(code: string, userGesture = false): Promise<unknown> {
    // Waits until a document is there and has loaded, so that the code doesn't run in one that is
    // about to be replaced.
    if (!this.state.url || this.state.loading) await new Promise((done) => this.once('did-stop-loading', done))
    return runInPage(this.page, code, userGesture)
  }

  async executeJavaScriptInIsolatedWorld(world: number, scripts: WebSource[], userGesture = false): Promise<unknown> {
    if (!this.state.url || this.state.loading) await new Promise((done) => this.once('did-stop-loading', done))
    // The scripts run as one. The line breaks keep a comment at the end of one from swallowing the
    // start of the next.
    return runInWorld(this.page, world, scripts.map(({ code }) => code).join('\n'), userGesture)
  }

  /**
   * The sheet belongs to the current document, so after a navigation the host has to insert it
   * again. The key is the way to remove it.
   */
  async insertCSS(css: string): Promise<string> {
    const key = newStyleKey()
    await this.executeJavaScript(addStyles(key, css))
    return key
  }

  async removeInsertedCSS(key: string): Promise<void> {
    await this.executeJavaScript(removeStyles(key))
  }

  // looks
  setZoomFactor(factor: number): void {
    // The surface scales the page, while the bridge world needs the factor for itself. A zoom that
    // the page asks for arrives here as well.
    this.surface.zoomFactor = factor
    this.tellBridge({ type: 'zoom', factor })
  }

  getZoomFactor = (): number => this.surface.zoomFactor
  /**
   * Level 0 is factor 1, level 2 is 1.2 * 1.2 = 1.44. getZoomLevel goes back by logarithms, so its
   * result may be off by a rounding error.
   */
  setZoomLevel = (level: number): void => this.setZoomFactor(ZOOM_LEVEL ** level)
  getZoomLevel = (): number => Math.log(this.surface.zoomFactor) / Math.log(ZOOM_LEVEL)
  /** Here each page always has a zoom of its own. */
  setZoomMode = (_mode: string): void => {}
  getZoomMode = () => 'isolated' as const
  setVisualZoomLevelLimits = async (): Promise<void> => {}

  /** The page's visibility follows. */
  async setShown(shown: boolean): Promise<void> {
    await this.page.setWindowState(shown ? 'normal' : 'minimized')
  }

  async capturePage(area?: Rectangle): Promise<NativeImage> {
    // Without an area the clip stays undefined, and Chromium takes the whole view.
    const clip = area && { ...area, scale: 1 }
    const { data } = await this.page.send('Page.captureScreenshot', { format: 'png', clip })
    return NativeImage.createFromBuffer(Buffer.from(data, 'base64'))
  }

  // editing, on what is focused or selected in the page
  undo = (): void => this.edit('undo')
  redo = (): void => this.edit('redo')
  cut = (): void => this.edit('cut')
  copy = (): void => this.edit('copy')
  pasteAndMatchStyle = (): void => this.edit('pasteAndMatchStyle')
  delete = (): void => this.edit('delete')
  selectAll = (): void => this.edit('selectAll')
  unselect = (): void => this.edit('unselect')

  paste(): void {
    // emit answers true when somebody listens, who then takes care of pasting. Otherwise the page
    // pastes by itself.
    if (!clipboardEvents.emit('paste')) this.edit('paste')
  }

  copyImageAt(x: number, y: number): void {
    // The caller gets no promise, so a failure ends here as a warning.
    copyImageAt(this, x, y).catch((error: unknown) => console.warn('The picture could not be copied:', error))
  }

  async insertText(text: string): Promise<void> {
    await this.page.send('Input.insertText', { text })
  }

  private edit(command: string): void {
    // a key without a meaning carries the command
    this.page.tell('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: [command] })
  }

  // the rest
  openDevTools = (): void => printDeveloperTools(this.page.targetId)
  toggleDevTools = (): void => this.openDevTools()
  inspectElement = (_x: number, _y: number): void => this.openDevTools()
  closeDevTools = (): void => {}
  isDevToolsOpened = (): boolean => false

  focus(): void {
    const before = focus.contents
    if (before === this) return
    // Changed before either event, so a listener of "blur" that asks for the focused page already
    // gets the new one.
    focus.contents = this
    before?.emit('blur')
    this.emit('focus')
  }

  blur(): void {
    // Without this check a page that lost the focus earlier would take it from the one that has it
    // now.
    if (focus.contents !== this) return
    focus.contents = null
    this.emit('blur')
  }

  isFocused = (): boolean => focus.contents === this

  setUserAgent(userAgent: string): void {
    this.userAgent = userAgent
    // Kept here as well, so that getUserAgent can answer without asking the page.
    this.page.tell('Emulation.setUserAgentOverride', { userAgent })
  }

  getUserAgent = (): string => this.userAgent

  setBackgroundThrottling(allowed: boolean): void {
    this.backgroundThrottling = allowed
  }

  getBackgroundThrottling = (): boolean => this.backgroundThrottling

  setAudioMuted(muted: boolean): void {
    this.audioMuted = muted
  }

  isAudioMuted = (): boolean => this.audioMuted
  /** Chromium's tools can't tell. */
  isCurrentlyAudible = (): boolean => false

  forcefullyCrashRenderer(): void {
    void this.crash()
  }

  private async crash(): Promise<void> {
    // For a page that hangs, ending its script is enough. If that fails or answers false, the page
    // is crashed after all.
    if (this.hangs.isHanging && (await this.hangs.endScript().catch(() => false))) return
    // a crashed page answers nothing
    this.page.send('Page.crash').catch(() => {})
  }

  close(options?: CloseOpts): void {
    if (this.destroyed) return
    // Page.close lets the page's beforeunload handlers run, which may keep it open. In both cases
    // it is handleGone that marks this object as destroyed, not this method.
    if (options?.waitForBeforeUnload) this.page.tell('Page.close')
    else this.page.close()
  }
}
