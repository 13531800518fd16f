import { net } from 'electron'
import { configuration } from '../configuration'
import { logger } from '../log/logger'
import { answer, ownPage, safeSendToWebContents } from '../messages'
import { loadForUser } from '../network/hostLoads'
import { ownPages } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'
import { openOnDesk } from '../tabs/deskRequests'
import { OfflineCover } from './OfflineCover'

/** In milliseconds. */
const INTERVAL = 10_000
/** After a question without an answer. */
const SHORT_INTERVAL = 1_000
const PATIENCE = 3_000
/** Some calls get lost whenever a computer wakes or changes its network: it takes a row of them to mean something. */
const LOST_CALLS = 5

/**
 * Asks the service regularly whether it can be reached. Without a connection the offline page covers the tabs; they are
 * not loaded again, since that would lose typed texts and running answers.
 */
export class NetworkMonitor {
  /** As last established, by an answer of the service or by a tab whose page couldn't be loaded. */
  private isOnline = true
  private lostCalls = 0
  /** When pages were last loaded again. Those that fail once more wait for the next regular question. */
  private restoredAt = -Infinity
  /** The next question; none before the first and after the last one. */
  private timer: NodeJS.Timeout | undefined
  private probe: Promise<boolean> | undefined
  private readonly cover: OfflineCover
  private readonly undo: Array<() => void>

  constructor(private readonly tabs: BrowserManager) {
    this.cover = new OfflineCover(tabs)
    tabs.on('placed', () => this.coverActiveTab())
    tabs.on('changed', () => this.coverActiveTab())
    tabs.on('loadFailed', ({ failure }) => {
      if (failure !== 'connection') return
      if (this.isOnline && performance.now() - this.restoredAt > INTERVAL) this.hurry(SHORT_INTERVAL)
      this.isOnline = false // the next good answer loads the page again
    })
    tabs.on('connectionWanted', () => this.hurry(0))
    this.undo = [
      answer('network:check', ownPage, async () => ({ online: await this.checkNetworkStatus() })),
      answer('network:status', ownPage, () => ({ online: this.isOnline })),
      answer('network:show-desk', ownPage, async () => {
        await openOnDesk(tabs).catch((error: unknown) => logger.warn(String(error)))
        return { success: true }
      }),
    ]
  }

  startMonitoring(): void {
    if (!this.timer) this.askIn(INTERVAL)
  }

  private askIn(time: number): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(() => void this.checkConnection(), time)
  }

  /** An open question is answered soon enough. */
  private hurry(time: number): void {
    if (this.timer && !this.probe) this.askIn(time)
  }

  /** Whether the service answers, whatever it says. Who asks while a question is on its way shares its answer. */
  checkNetworkStatus(): Promise<boolean> {
    this.probe ??= net
      .fetch(`${configuration.pages.serviceOrigin}/`, { method: 'HEAD', signal: AbortSignal.timeout(PATIENCE) })
      .then(
        () => true,
        () => false,
      )
      .finally(() => (this.probe = undefined))
    return this.probe
  }

  private coverActiveTab(): void {
    const tab = this.tabs.getActiveTab()
    if (tab && this.tabs.isOffline(tab)) this.cover.show(tab)
    else this.cover.hide()
  }

  cleanup(): void {
    logger.info('[网络监控] 开始清理资源')
    clearTimeout(this.timer)
    this.timer = undefined
    for (const undo of this.undo.splice(0)) undo()
    this.cover.hide()
    logger.info('[网络监控] 资源清理完成')
  }

  private async checkConnection(): Promise<void> {
    const hasAnswer = await this.checkNetworkStatus()
    if (!this.timer) return
    const wasOnline = this.isOnline
    this.isOnline = hasAnswer
    this.lostCalls = hasAnswer ? 0 : this.lostCalls + 1
    this.askIn(hasAnswer ? INTERVAL : SHORT_INTERVAL)
    if (hasAnswer && !wasOnline) this.handleNetworkReconnected()
    if (this.lostCalls === LOST_CALLS) this.handleNetworkDisconnected()
    // keys pause, and the shell finds or loses its network
    else if (this.tabs.isDisconnected) this.tabs.updateTabsOptimized()
  }

  private handleNetworkDisconnected(): void {
    logger.info('Network disconnected, showing offline page')
    this.tabs.isDisconnected = true
    this.tabs.updateTabsOptimized()
    safeSendToWebContents(this.tabs.mainWindow.webContents, 'network:changed', { online: false })
  }

  /** Only tabs whose own page couldn't be loaded are loaded; a cover stays until their new page is there. */
  private handleNetworkReconnected(): void {
    logger.info('Network reconnected, restoring tabs')
    this.tabs.isDisconnected = false
    this.restoredAt = performance.now()
    for (const { id, url, page, failure } of this.tabs.tabs) {
      if (!failure || failure === 'form' || page.isDestroyed()) continue
      loadForUser(page, url).catch((error: unknown) => logger.warn(`Failed to load URL for tab ${id}:`, error))
    }
    this.tabs.updateTabsOptimized()
    safeSendToWebContents(this.tabs.mainWindow.webContents, 'network:changed', { online: true })
    // they load what they couldn't
    for (const page of ownPages()) safeSendToWebContents(page, 'network:restored')
  }
}
