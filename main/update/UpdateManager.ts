import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import type { BrowserWindow } from 'electron'
import type { InstallResult, UpdateInfo, UpdatePushes } from '../../shared/channels/update'
import type { Arguments } from '../../shared/channels'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import { isMac } from '../platform'
import type { UpdateInstaller } from './UpdateInstaller'
import { judgePackage, versionOf } from './updateRules'
import { createUpdateWindow, placeWindow } from './updateWindow'

interface Surroundings {
  folder: () => string
  isTrusted: (address: string) => boolean
  quit: () => void
}

/** Knows which newer version there is and how far its package is, and shows both in a small window. */
export class UpdateManager {
  private win: BrowserWindow | undefined
  private updateInfo: UpdateInfo = {}
  /** Until the window's page has loaded. */
  private pendingInfo: UpdateInfo | undefined
  private isPageReady = false
  private running: { version: string } | undefined
  private downloaded: { version: string; path: string } | undefined

  constructor(
    private readonly mainWindow: BrowserWindow,
    private readonly installer: UpdateInstaller,
    private readonly surroundings: Surroundings,
  ) {
    mainWindow.on('hide', this.hide)
    mainWindow.on('minimize', this.hide)
  }

  readonly hide = (): void => this.win?.hide()

  dispose(): void {
    this.installer.cancelUpdate()
    this.win?.destroy()
  }

  /** Makes the window, hidden, so that it is there at once when the user asks. */
  create(info: UpdateInfo): void {
    if (this.win) return
    const window = createUpdateWindow(this.mainWindow, info)
    this.win = window
    this.isPageReady = false
    window.webContents.once('did-finish-load', () => {
      this.isPageReady = true
      if (this.pendingInfo) this.sendInfo(this.pendingInfo)
      this.pendingInfo = undefined
    })
    window.webContents.on('render-process-gone', () => window.destroy())
    window.on('closed', () => {
      this.win = undefined
    })
  }

  show(info: UpdateInfo): void {
    const downloadedPath = this.pathOf(versionOf(info))
    this.updateInfo = { ...info, ...(downloadedPath && { downloadedPath }) }
    this.create(info)
    if (info.buttonPosition) placeWindow(this.win!, this.mainWindow, info)
    this.sendInfo(this.updateInfo)
  }

  async download(info: UpdateInfo): Promise<void> {
    const version = versionOf(info)
    if (!info.upgradeLink || !this.surroundings.isTrusted(info.upgradeLink)) {
      logger.warn(`[Security] Update download blocked: untrusted URL: ${info.upgradeLink}`)
      return
    }
    const present = this.pathOf(version)
    if (present) return this.tellPackageReady(info, present)
    if (version && this.running?.version === version) return
    this.cancelDownload()
    const download = { version }
    this.running = download
    this.downloaded = undefined
    const path = await this.installer.startUpdate(info, (percent) => {
      if (this.running === download) this.send('update:progress', percent)
    })
    if (this.running !== download) return // another version has taken its place
    // forgotten after a failure, too: then it can be asked for again
    this.running = undefined
    if (!path) return this.send('update:progress', 0)
    this.downloaded = { version, path }
    this.send('update:downloaded', path)
    this.tellPackageReady(info, path)
  }

  cancelDownload(): void {
    this.installer.cancelUpdate()
  }

  async install(path: unknown): Promise<void> {
    const folder = this.surroundings.folder()
    const refusal = judgePackage(path, { folder, extension: isMac ? '.dmg' : '.exe', exists: existsSync })
    if (refusal) {
      logger.warn(`[Security] Install blocked: ${refusal.message}: ${String(path)}`)
      return this.tellResult({ ok: false, ...refusal })
    }
    const result = await this.installer.install(resolve(path as string), this.updateInfo.productName)
    this.tellResult(result)
    if (result.ok) this.surroundings.quit()
  }

  private tellResult(result: InstallResult): void {
    if (result.ok) this.send('update:install-started')
    else this.send('update:install-failed', result)
  }

  /** Of the package that was fetched in this run, while the file is there. */
  private pathOf(version: string): string | undefined {
    const { downloaded } = this
    return downloaded?.version === version && existsSync(downloaded.path) ? downloaded.path : undefined
  }

  private tellPackageReady(updateInfo: UpdateInfo, downloadedPath: string): void {
    if (!this.mainWindow.isDestroyed())
      safeSendToWebContents(this.mainWindow.webContents, 'update:package-ready', { updateInfo, downloadedPath })
  }

  private sendInfo(info: UpdateInfo): void {
    if (!this.win) return
    if (!this.isPageReady) {
      this.pendingInfo = info
      return
    }
    this.win.show()
    this.win.focus()
    this.send('update:info', info)
  }

  private send<K extends keyof UpdatePushes>(name: K, ...values: Arguments<UpdatePushes[K]>): void {
    if (this.win) safeSendToWebContents(this.win.webContents, name, ...(values as never))
  }
}
