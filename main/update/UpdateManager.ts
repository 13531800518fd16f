import { existsSync } from 'node:fs'
import { resolve } from 'node:path'
import type { BrowserWindow, WebContents } from 'electron'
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
  /** Asks whoever may keep the application. */
  mayEnd: () => Promise<boolean>
  end: () => void
  /** The notes of a version may hold links. */
  followLinks: (page: WebContents) => void
}

/** Knows which newer version there is and how far its package is, and shows both in a small window. */
export class UpdateManager {
  private win: BrowserWindow | undefined
  /** What the window shows, or will show once its page listens. */
  private updateInfo: UpdateInfo | undefined
  private isPageReady = false
  private running: { version: string; percent: number } | undefined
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
    this.surroundings.followLinks(window.webContents)
    window.on('closed', () => {
      this.win = undefined
    })
  }

  handleReady(): void {
    this.isPageReady = true
    this.showInfo()
  }

  show(info: UpdateInfo): void {
    this.updateInfo = { ...info, downloadedPath: this.pathOf(versionOf(info)) }
    this.create(info)
    if (info.buttonPosition) placeWindow(this.win!, this.mainWindow, info)
    this.showInfo()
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
    const download = { version, percent: 0 }
    this.running = download
    this.downloaded = undefined
    const { path, isFailed } = await this.installer.startUpdate(info, (percent) => {
      download.percent = percent
      if (this.running === download) this.sendAbout(version, 'update:progress', percent)
    })
    if (this.running !== download) return // another version has taken its place
    // forgotten after a failure, too: then it can be asked for again
    this.running = undefined
    if (isFailed) return this.sendAbout(version, 'update:download-failed')
    if (!path) return this.sendAbout(version, 'update:progress', 0)
    this.downloaded = { version, path }
    this.sendAbout(version, 'update:downloaded', path)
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
    const { updateInfo = {} } = this
    if (path !== this.pathOf(versionOf(updateInfo))) {
      logger.warn(`The package is not of the version that is shown: ${String(path)}`)
      return this.tellResult({ ok: false, code: 'PACKAGE_NOT_FOUND', message: '⚠️安装包不是这个版本，请重新下载' })
    }
    // what installs it waits for the end, or brings it about
    if (!(await this.surroundings.mayEnd())) {
      return this.tellResult({ ok: false, code: 'INSTALL_FAILED', message: '已取消安装' })
    }
    this.win?.show() // a question takes the focus from it, and it hides then
    const result = await this.installer.install(resolve(path as string), updateInfo.productName)
    this.tellResult(result)
    if (result.ok) this.surroundings.end()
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

  private showInfo(): void {
    const { win, updateInfo, running } = this
    if (!win || !updateInfo || !this.isPageReady) return
    this.send('update:info', updateInfo)
    if (running) this.sendAbout(running.version, 'update:progress', running.percent)
    win.show()
    win.focus()
  }

  /** The window may show another version than the one that is being fetched. */
  private sendAbout<K extends keyof UpdatePushes>(version: string, name: K, ...values: Arguments<UpdatePushes[K]>) {
    if (this.updateInfo && versionOf(this.updateInfo) === version) this.send(name, ...values)
  }

  private send<K extends keyof UpdatePushes>(name: K, ...values: Arguments<UpdatePushes[K]>): void {
    if (this.win) safeSendToWebContents(this.win.webContents, name, ...(values as never))
  }
}
