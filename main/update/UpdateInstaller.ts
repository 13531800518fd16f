import { Notification } from 'electron'
import type { InstallResult, UpdateInfo } from '../../shared/channels/update'
import { logger } from '../log/logger'
import { isMac } from '../platform'
import { downloadUpdatePackage } from './downloadUpdatePackage'
import script from './installMac.sh'
import { installMacApp } from './installMacApp'
import { installWinApp } from './installWinApp'

/** Fetches one package at a time, and starts what installs it. */
export class UpdateInstaller {
  private download: AbortController | undefined

  constructor(
    private readonly folder: () => string,
    private readonly isTrusted: (address: string) => boolean,
  ) {}

  /** Resolves the package's path, or undefined when it didn't come; the user has been told then. */
  async startUpdate({ upgradeLink }: UpdateInfo, onProgress: (percent: number) => void): Promise<string | undefined> {
    if (!upgradeLink) return undefined
    if (!this.isTrusted(upgradeLink)) {
      logger.warn(`[Security] startUpdate blocked: untrusted URL: ${upgradeLink}`)
      return undefined
    }
    const download = new AbortController()
    this.download = download
    try {
      return await downloadUpdatePackage(
        { sourceUrl: upgradeLink, savePath: this.folder(), isTrusted: this.isTrusted, signal: download.signal },
        (percent) => onProgress(Math.ceil(percent)),
      )
    } catch (error) {
      logger.warn('更新包下载未完成:', error)
      if (!download.signal.aborted)
        new Notification({ title: '下载提示', body: '下载出现了一点小问题，请稍后重试' }).show()
      return undefined
    }
  }

  cancelUpdate(): void {
    this.download?.abort()
  }

  async install(packagePath: string, productName = ''): Promise<InstallResult> {
    logger.info(`开始安装更新: ${packagePath} ${productName}`)
    return isMac ? installMacApp(packagePath, productName, script) : installWinApp(packagePath)
  }
}
