import { randomBytes } from 'node:crypto'
import { browser } from '../chromium/browser'
import type { Answer, Command, Parameters } from '../chromium/protocol'
import { BRIDGE_WORLD, bindingName, receiverName, type HostMessage } from '../inside/parameters'
import { pack } from '../inside/values'
import { giveOwnWindow } from './ownWindow'
import { awaitTarget, type Popup, type Target } from './targets'

export interface PageScript {
  source: string
  worldName?: string
}

export interface PageOwner {
  /** Chromium's context of cookies and caches; undefined for the default one. */
  browserContext: () => Promise<string | undefined>
  scripts: (page: Page) => PageScript[]
  /** Sends further commands that must reach the page before it asks for anything. */
  prepare: () => Promise<unknown>[]
  onEvent: (name: string, details: unknown) => unknown
  onGone: () => void
}

/** For a moment of each navigation Chromium refuses commands. */
const BETWEEN_DOCUMENTS = /Not attached to an active page/
const ATTEMPTS = 50
const INTERVAL = 20

/**
 * Chromium stands still while it makes a window: the next one waits until the page of the last has its document, and the
 * answers to what that asked at once.
 */
let lastDocument: Promise<unknown> = Promise.resolve()
/** From the moment at which the last one is there, in milliseconds. */
const LONGEST_WAIT = 300

/** One page of Chromium. The first command brings it about, which takes a moment. */
export class Page {
  readonly secret = randomBytes(12).toString('hex')
  /** Of the blank page with which it begins, unless it opens a file. */
  readonly startAddress: string
  /** Whether the page began with an address of its own, and this hasn't been told yet. */
  isOpening: boolean
  readonly ready: Promise<void>
  targetId = ''
  private sessionId = ''
  private gone = false
  private events: Promise<unknown> = Promise.resolve()

  private hasDocument = (): void => {}
  private hasNavigated = (): void => {}
  private hasBridge = false
  private isDocumentThere = false
  private readonly asked = new Set<string>()
  private begun = false
  private begin!: (address?: string) => void

  constructor(
    private readonly owner: PageOwner,
    popup?: Popup,
  ) {
    this.startAddress = popup ? 'about:blank' : `about:blank#${randomBytes(12).toString('hex')}`
    this.isOpening = popup !== undefined
    this.ready = new Promise((resolve) => {
      this.begin = (address = this.startAddress) => {
        if (this.begun) return
        this.begun = true
        resolve(popup ? this.adopt(popup) : this.create(address))
      }
    })
    this.ready.catch(() => this.end())
    // its opener waits; the owner first needs to know this object
    if (popup) queueMicrotask(() => this.begin())
  }

  /** A command to the page. It waits until the page exists. */
  async send<C extends Command>(command: C, parameters?: Parameters<C>): Promise<Answer<C>> {
    this.begin()
    await this.ready
    return this.sendNow(command, parameters)
  }

  /**
   * Brings the page about with a file that it is to show, which is quicker than a blank page and a load. Undefined when it
   * exists already, or for an address whose request the hooks would miss.
   */
  open(address: string): Promise<void> | undefined {
    if (this.begun || !URL.canParse(address) || new URL(address).protocol !== 'file:') return undefined
    this.isOpening = true
    this.begin(new URL(address).href)
    return this.ready
  }

  /** A command without an interest in the answer; a page that closes meanwhile is no failure. */
  tell<C extends Command>(command: C, parameters?: Parameters<C>): void {
    this.send(command, parameters).catch((error: unknown) => {
      if (!this.gone) console.warn(error)
    })
  }

  /** For the time before the page is ready, and for those who answer its events. */
  async sendNow<C extends Command>(command: C, parameters?: Parameters<C>): Promise<Answer<C>> {
    for (let attempt = 1; ; attempt++)
      try {
        return await browser.send(command, parameters, this.sessionId)
      } catch (error) {
        if (this.gone || attempt === ATTEMPTS || !BETWEEN_DOCUMENTS.test(String(error))) throw error
        await new Promise((resolve) => setTimeout(resolve, INTERVAL))
      }
  }

  /** Calls the bridge world of one document; a frame in another process has a session of its own. */
  async deliver(contextId: number, message: HostMessage, frameSession?: string): Promise<void> {
    const expression = `${receiverName(this.secret)}(${JSON.stringify(pack(message))})`
    const call = { contextId, expression }
    const sent = frameSession
      ? browser.send('Runtime.evaluate', call, frameSession)
      : this.sendNow('Runtime.evaluate', call)
    await sent.catch(() => {}) // the document may have been replaced
  }

  async setWindowState(windowState: 'normal' | 'minimized'): Promise<void> {
    await this.ready
    const { windowId } = await browser.send('Browser.getWindowForTarget', { targetId: this.targetId })
    await browser.send('Browser.setWindowBounds', { windowId, bounds: { windowState } })
  }

  /** The page learns nothing of it: neither `beforeunload` nor `pagehide` comes. */
  close(): void {
    void (this.targetId ? Promise.resolve() : this.ready)
      .then(() => browser.stopScripts(this.sessionId))
      .then(() => browser.send('Target.closeTarget', { targetId: this.targetId }))
      .catch(() => {})
    this.end()
  }

  /** Also called when the page ended by itself. */
  end(): void {
    if (this.gone) return
    this.gone = true
    this.hasDocument()
    browser.forget(this.sessionId)
    this.owner.onGone()
  }

  private async adopt(popup: Popup): Promise<void> {
    const scripts = this.owner.scripts(this)
    let completed: Promise<unknown> = Promise.resolve()
    this.hasNavigated = () => {
      completed = completed.then(() => this.completeWorlds(scripts)).catch(() => {}) // closed meanwhile
    }
    await this.prepare(popup, scripts, popup.events)
    this.hasNavigated()
    await giveOwnWindow(popup.targetId)
  }

  /**
   * The first document of such a page may get the worlds of the blank one before it. Chromium runs the scripts in new worlds
   * only.
   */
  private async completeWorlds(scripts: PageScript[]): Promise<void> {
    const world = { frameId: this.targetId, worldName: BRIDGE_WORLD }
    const { executionContextId } = await this.sendNow('Page.createIsolatedWorld', world)
    const { result } = await this.sendNow('Runtime.evaluate', {
      expression: `location.href !== '${this.startAddress}' && !('${receiverName(this.secret)}' in globalThis)`,
      contextId: executionContextId,
    })
    if (!result.value) return
    for (const { source, worldName } of scripts)
      await this.sendNow('Runtime.evaluate', {
        expression: source,
        contextId: worldName ? executionContextId : undefined,
      })
  }

  private async create(url: string): Promise<void> {
    const before = lastDocument
    lastDocument = new Promise<void>((resolve) => {
      this.hasDocument = resolve
    })
    await before
    const arrived = awaitTarget(url)
    const browserContextId = await this.owner.browserContext()
    // without a window of its own a page would be hidden and draw nothing
    const created = browser.send('Target.createTarget', { url, newWindow: true, browserContextId })
    const limitWait = (): unknown => setTimeout(this.hasDocument, LONGEST_WAIT)
    created.then(limitWait, limitWait)
    const scripts = this.owner.scripts(this)
    // it arrives a moment before the command is answered, and waits
    await this.prepare(await Promise.race([arrived, created.then(() => arrived)]), scripts)
    if (url !== this.startAddress) this.ensureBridge().catch(() => {}) // closed meanwhile
  }

  /** A tool that connects at this moment can let the page run before it is prepared. Then it must load once more. */
  private async ensureBridge(): Promise<void> {
    const { result } = await this.sendNow('Runtime.evaluate', {
      // still blank: the scripts wait for the file
      expression: `location.protocol === 'file:' &&
        (document.readyState === 'complete' || new Promise((done) => addEventListener('load', () => done(true))))`,
      awaitPromise: true,
    })
    if (result.value && !this.hasBridge) await this.sendNow('Page.reload')
  }

  /** The page waits meanwhile. Some commands are only answered once it runs: all are sent first and awaited after. */
  private async prepare(
    { targetId, sessionId, onGone }: Target,
    scripts: PageScript[],
    earlier: Popup['events'] = [],
  ): Promise<void> {
    onGone(() => this.end())
    this.targetId = targetId
    this.sessionId = sessionId
    await browser.listen(sessionId, (name, details) => this.queue(name, details))
    for (const [name, details] of earlier) this.queue(name, details)
    const binding = { name: bindingName(this.secret), executionContextName: BRIDGE_WORLD }
    const preparations = [
      this.sendNow('Page.enable'),
      this.sendNow('Runtime.enable'),
      this.sendNow('Log.enable'),
      this.sendNow('Network.enable', { maxTotalBufferSize: 0, maxResourceBufferSize: 0 }), // nobody reads bodies again
      this.sendNow('Inspector.enable'),
      this.sendNow('Debugger.enable'), // synchronous requests wait in a pause
      this.sendNow('Runtime.addBinding', binding),
      ...scripts.map((script) => this.sendNow('Page.addScriptToEvaluateOnNewDocument', script)),
      ...this.owner.prepare(),
    ]
    const running = this.sendNow('Runtime.runIfWaitingForDebugger')
    await Promise.all([...preparations, running])
  }

  /** Events are handled one after another, so that the host sees the page's state as it was at each of them. */
  private queue(name: string, details: unknown): void {
    if (name === 'Runtime.bindingCalled') this.hasBridge = true
    this.followDocument(name, details as { requestId?: string; type?: string })
    this.events = this.events
      .then(() => this.owner.onEvent(name, details))
      .catch((error: unknown) => {
        if (!this.gone) console.error(error)
      })
  }

  private followDocument(name: string, { requestId = '', type }: { requestId?: string; type?: string }): void {
    if (name === 'Network.requestWillBeSent' && type === 'Fetch') this.asked.add(requestId)
    if (name === 'Network.loadingFinished' || name === 'Network.loadingFailed') this.asked.delete(requestId)
    if (name === 'Page.frameNavigated') this.hasNavigated()
    if (name === 'Page.domContentEventFired') this.isDocumentThere = true
    if (this.isDocumentThere && this.asked.size === 0) this.hasDocument()
  }

  /** Resolves when all events that have arrived are handled. */
  settled(): Promise<unknown> {
    return this.events
  }
}
