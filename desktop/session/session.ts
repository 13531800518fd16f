import type { ClearStorageDataOptions, ProxyConfig } from 'electron'
import { app } from '../app/app'
import { browser } from '../chromium/browser'
import type { WebContents } from '../contents/webContents'
import { ShellObject } from '../shellObject'
import { Cookies } from './cookies'
import { fetchDownload } from './downloads'
import { Permissions, type CheckHandler, type RequestHandler } from './permissions'
import { applyProxy } from './proxy'
import { Requests } from './requests'
import { WebRequest } from './webRequest'

const sessions = new Map<string, Session>()

export class Session extends ShellObject {
  readonly webRequest = new WebRequest(() => this.updateHooks())
  readonly permissions = new Permissions(() => this.contextId())
  readonly cookies = new Cookies(() => this.contextId())
  private readonly pages = new Map<WebContents, Requests>()
  private context: Promise<string | undefined> | undefined
  private proxy: ProxyConfig = { mode: 'system' }
  private userAgent = app.userAgentFallback

  constructor(readonly partition: string) {
    super()
    queueMicrotask(() => app.emit('session-created', this))
  }

  /** The same name always gives the same session; the empty name is the default one. */
  static fromPartition(name: string): Session {
    const known = sessions.get(name)
    if (known) return known
    const session = new Session(name)
    sessions.set(name, session)
    return session
  }

  static get defaultSession(): Session {
    return Session.fromPartition('')
  }

  /** Chromium's context with this session's cookies and caches; the default one has no id. */
  contextId(): Promise<string | undefined> {
    this.context ??= this.partition
      ? browser.send('Target.createBrowserContext').then(({ browserContextId }) => browserContextId)
      : Promise.resolve(undefined)
    return this.context
  }

  /** Brings a page's requests to this session's hooks. */
  attach(contents: WebContents): Requests {
    const requests = new Requests(this, contents)
    this.pages.set(contents, requests)
    contents.once('destroyed', () => this.pages.delete(contents))
    return requests
  }

  /** The page with a frame of this id, and its requests. */
  findPage = (frameId: string): [WebContents, Requests] | undefined =>
    [...this.pages].find(([contents]) => contents.innerFrames.has(frameId))

  private updateHooks(): void {
    for (const requests of this.pages.values()) requests.update()
  }

  async setProxy(config: ProxyConfig): Promise<void> {
    if (this.partition) throw new Error('The stand-in can set the proxy of the default session only')
    if (JSON.stringify(config) === JSON.stringify(this.proxy)) return
    await applyProxy(config)
    this.proxy = config
  }

  async resolveProxy(_url: string): Promise<string> {
    return this.proxy.proxyRules ? `PROXY ${this.proxy.proxyRules}` : 'DIRECT'
  }

  /** New requests already use a new proxy. Those on their way go on: Chromium has no command to end them. */
  async closeAllConnections(): Promise<void> {}

  setPermissionRequestHandler(handler: RequestHandler): void {
    this.permissions.onRequest = handler
  }

  setPermissionCheckHandler(handler: CheckHandler): void {
    this.permissions.onCheck = handler
  }

  /** Serial, USB and such: no page of the stand-in can reach a device. */
  setDevicePermissionHandler(_handler: unknown): void {}

  downloadURL(url: string, options?: { headers?: Record<string, string> }): void {
    void fetchDownload(this, url, options?.headers)
  }

  getUserAgent(): string {
    return this.userAgent
  }

  setUserAgent(userAgent: string): void {
    this.userAgent = userAgent
  }

  isPersistent(): boolean {
    return this.partition === ''
  }

  flushStorageData(): void {}

  async clearCache(): Promise<void> {
    const [contents] = this.pages.keys()
    await contents?.page.send('Network.clearBrowserCache')
  }

  async clearStorageData({ storages, origin }: ClearStorageDataOptions = {}): Promise<void> {
    if (!storages || storages.includes('cookies'))
      await browser.send('Storage.clearCookies', { browserContextId: await this.contextId() })
    const storageTypes = storages?.filter((storage) => storage !== 'cookies').join() ?? 'all'
    if (!storageTypes) return
    for (const contents of this.pages.keys()) {
      const address = origin ?? contents.mainFrame.origin
      await contents.page.send('Storage.clearDataForOrigin', { origin: address, storageTypes })
    }
  }
}
