/*
 * Downloads an update package and hands a finished one to the installer of the platform.
 * `startUpdate` doesn't reject when the download fails: it turns each ending into a
 * `PackageResult`, which `UpdateManager` reads to choose its message. The two steps share no
 * state, so `install` gets the path from its caller.
 */
import { Notification } from 'electron'
import type { InstallResult, UpdateInfo } from '../../shared/channels/update'
import { logger } from '../log/logger'
import { isMac } from '../platform'
import { downloadUpdatePackage } from './downloadUpdatePackage'
import script from './installMac.sh'
import { installMacApp } from './installMacApp'
import { installWinApp } from './installWinApp'

/** Without a path nothing came, by a failure or as it was wanted. */
interface PackageResult {
  path?: string
  isFailed?: boolean
}

/** Fetches one package at a time, and starts what installs it. */
export class UpdateInstaller {
  /**
   * Belongs to the latest download. A new start replaces it without aborting the former one, so
   * `UpdateManager` calls `cancelUpdate` first.
   */
  private download: AbortController | undefined

  constructor(
    private readonly folder: () => string,
    private readonly isTrusted: (address: string) => boolean,
  ) {}

  async startUpdate({ upgradeLink }: UpdateInfo, onProgress: (percent: number) => void): Promise<PackageResult> {
    if (!upgradeLink) return {}
    if (!this.isTrusted(upgradeLink)) {
      logger.warn(`[Security] startUpdate blocked: untrusted URL: ${upgradeLink}`)
      return {}
    }
    const download = new AbortController()
    this.download = download
    try {
      // `isTrusted` goes along because the server may redirect the request to further addresses.
      // Progress is rounded up, so 0.2 is told as 1 and 99.1 as 100 before the file is complete.
      const path = await downloadUpdatePackage(
        { sourceUrl: upgradeLink, savePath: this.folder(), isTrusted: this.isTrusted, signal: download.signal },
        (percent) => onProgress(Math.ceil(percent)),
      )
      return { path }
    } catch (error) {
      logger.warn('更新包下载未完成:', error)
      // The signal of this very call is asked, not the field, which may belong to a newer download
      // by now. A cancelled download is no failure and shows no notification.
      if (download.signal.aborted) return {}
      // the update window may be hidden; many systems don't show this one
      new Notification({ title: '下载提示', body: '下载出现了一点小问题，请稍后重试' }).show()
      return { isFailed: true }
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
