/*
 * Turns changes of account or consent into the end of one statistics client and the start of the
 * next. `refresh` compares the stored facts with the last ones, stops collecting at once and
 * queues the slow part, which retires the old client, then verifies the account and builds a new
 * one. The shared state carries the client, the experiment router, `canCollect` and a generation
 * number. A refresh that finds a change raises that number, and a start begun under an older one
 * drops its client instead of installing it.
 */
import type { Configuration } from '../../shared/config/configuration'
import { ExperimentRouter } from '../experiments/ExperimentRouter'
import { logger } from '../log/logger'
import { safeSendToWebContents } from '../messages'
import type { JsonStore } from '../store/jsonStore'
import { createAccountSession, readStatisticsAccount, type StatisticsAccount, verifyStatisticsSession } from './account'
import type { HostReports } from './HostReports'
import { emptyQueues, queueDirectory } from './queues'
import type { StatisticsState } from './state'
import type { StatisticsClient, StatisticsModule } from './statisticsModule'
import { isAtExpectedPage, type StatisticsSurfaces } from './StatisticsSurfaces'

export const CONSENT_KEY = 'statistics-consent-v1'

export interface StatisticsSurroundings {
  store: Pick<JsonStore, 'get'>
  configuration: Configuration
  /** None where the application has no client of its own. */
  platform: 'windows' | 'macos' | undefined
  clientType: number
  version: string
  userData: string
  getModule: () => StatisticsModule | undefined
  fetch: typeof fetch
}

/** Collects only while a verified user is signed in and hasn't withdrawn consent. */
export class StatisticsSession {
  /**
   * Account, session and consent at the last refresh; undefined makes the next refresh run
   * whatever is stored.
   */
  private key: string | undefined
  private identity: string | undefined
  private running: Promise<void> = Promise.resolve()

  constructor(
    private readonly state: StatisticsState,
    private readonly surfaces: StatisticsSurfaces,
    private readonly reports: HostReports,
    private readonly surroundings: StatisticsSurroundings,
  ) {}

  settled(): Promise<void> {
    return this.running
  }

  /** To be called whenever identity or consent may have changed. */
  refresh(): void {
    const account = readStatisticsAccount(this.surroundings.store)
    const consent = this.surroundings.store.get(CONSENT_KEY)
    // Consent is left out here: withdrawing it while the same account and session stay signed in
    // changes `key` but not `identity`, so pages aren't told of a new session.
    const identity = JSON.stringify([account?.account, account?.session])
    const key = JSON.stringify([account?.account, account?.session, consent])
    if (key === this.key) return
    this.key = key
    const generation = ++this.state.generation
    if (identity !== this.identity) {
      this.identity = identity
      for (const { contents } of this.surfaces.list()) {
        if (!contents.isDestroyed()) safeSendToWebContents(contents, 'statistics:session-changed', { generation })
      }
    }
    // Runs before the queue is joined, so `canCollect` is already false while earlier changes are
    // being worked off.
    const previous = this.stopCollecting()
    const isCurrent = (): boolean => this.state.generation === generation && this.key === key
    // One change at a time: the old client is disposed of before the next one is created, as both
    // may use the same queue directory.
    this.running = this.running.then(async () => {
      try {
        await this.retire(previous, account, consent)
        if (consent !== 'withdrawn') await this.start(account, isCurrent)
      } catch (error) {
        logger.warn('[统计] 会话刷新失败:', error)
        if (this.state.generation === generation) this.state.canCollect = false
        if (isCurrent()) this.tryAgainLater()
      }
    })
  }

  /** Asks the service again whether the sign-in still stands. */
  async recheck(): Promise<void> {
    const { client, canCollect, generation } = this.state
    const account = readStatisticsAccount(this.surroundings.store)
    if (!account || !client || !canCollect) return this.refresh()
    const isCurrent = (): boolean => this.state.generation === generation
    const isValid = await this.verify(account, isCurrent)
    if (!isCurrent()) return
    if (isValid) return client.refreshAccountIdentity()
    // Clearing the key first is what makes `refresh` act, since account and consent may be
    // unchanged; it then ends this client and verifies once more.
    this.tryAgainLater()
    this.refresh()
  }

  async shutdown(): Promise<void> {
    // A start still waiting for the service sees the new number and installs nothing.
    this.state.generation++
    const client = this.stopCollecting()
    if (!client) return
    try {
      await client.setForeground(false)
      await client.checkpointActivity()
    } finally {
      await client.dispose()
    }
  }

  /** The next check starts the session anew. */
  private tryAgainLater(): void {
    this.key = undefined
  }

  private stopCollecting(): StatisticsClient | undefined {
    const { client, router } = this.state
    router?.dispose()
    Object.assign(this.state, { client: undefined, router: undefined, canCollect: false })
    return client
  }

  private async retire(
    client: StatisticsClient | undefined,
    account: StatisticsAccount | undefined,
    consent: unknown,
  ): Promise<void> {
    // Done even without a client, so that queues left under `userData` are emptied too.
    if (consent === 'withdrawn') return this.forgetEverything(client)
    if (!client) return
    try {
      // No account left means a sign-out; a switch to another account or a change of consent isn't
      // counted as one.
      if (!account) await client.track('desktop_action', { action: 'logout', result: 'success' })
      await client.setForeground(false)
      await client.checkpointActivity()
    } finally {
      await client.dispose()
    }
  }

  private async forgetEverything(client: StatisticsClient | undefined): Promise<void> {
    const { userData, getModule } = this.surroundings
    const module = getModule()
    try {
      await client?.withdrawConsent()
    } finally {
      // The queues are emptied last, once the client that uses them is gone, and even if the
      // withdrawal failed.
      await client?.dispose()
      if (module) await emptyQueues(userData, module)
    }
  }

  private async start(account: StatisticsAccount | undefined, isCurrent: () => boolean): Promise<void> {
    const { configuration, platform, version, getModule } = this.surroundings
    const module = getModule()
    // Lacking any of these the session stays off, and the key stays as it is, so the same facts
    // aren't tried again.
    if (!module || !account || !configuration.statistics.endpoint || !platform) return
    const isValid = await this.verify(account, isCurrent)
    // Asked before the result is looked at: a check that has been overtaken must not clear the key
    // of its successor.
    if (!isCurrent()) return
    if (!isValid) return this.tryAgainLater()

    const client = await this.createClient(module, account, platform, isCurrent)
    await client.grantConsent()
    // The client isn't in the shared state yet, so nobody else would dispose of it.
    if (!isCurrent()) return client.dispose()
    this.state.client = client
    this.state.router = new ExperimentRouter(client, { platform, version, configuration: configuration.experiments })
    this.state.canCollect = true
    // Both reports look at `client` and `canCollect`, so they come after the state is filled.
    await this.reports.trackAppLaunch()
    await this.reports.trackLoginSuccess()
    for (const surface of this.surfaces.list()) {
      if (isAtExpectedPage(surface)) await this.surfaces.reportPageView(surface)
    }
    await this.surfaces.updateSurfaceVisibility()
  }

  private verify(account: StatisticsAccount, isCurrent: () => boolean): Promise<boolean> {
    const { configuration, clientType, version, fetch } = this.surroundings
    const { serviceOrigin } = configuration.pages
    return verifyStatisticsSession(account, isCurrent, { serviceOrigin, clientType, version, fetch })
  }

  private async createClient(
    module: StatisticsModule,
    account: StatisticsAccount,
    platform: 'windows' | 'macos',
    isCurrent: () => boolean,
  ): Promise<StatisticsClient> {
    const { configuration, clientType, version, userData, store, fetch } = this.surroundings
    const { endpoint } = configuration.statistics
    return module.createDesktopStatistics({
      configuration: { ...configuration.statistics },
      platform,
      businessClientType: clientType,
      version,
      queueDirectory: queueDirectory(userData, `${platform}-${clientType}`, configuration.statistics),
      metadata: readMetadata(store),
      // Set after `init`, so the module can't turn cookies or redirects back on.
      fetch: (input, init) => fetch(input, { ...init, credentials: 'omit', redirect: 'error' }),
      accountSession: createAccountSession({
        endpoint,
        account,
        isCurrent,
        StaleError: module.AccountRequestStaleError,
        fetch,
      }),
    })
  }
}

/** Facts about the installation, as far as they are known. */
function readMetadata(store: Pick<JsonStore, 'get'>): Record<string, string> {
  const sources = {
    packageChannel: 'packegeChannel',
    currentChannel: 'channel',
    firstObservedChannel: 'firstObservedChannel',
    previousVersion: 'previousVersion',
  }
  const values = Object.entries(sources).map(([name, key]) => [name, store.get(key)] as const)
  // Blank, missing or long values are dropped. The limit counts UTF-8 bytes, so 21 characters of
  // three bytes each (63) pass and 22 (66) don't.
  return Object.fromEntries(
    values.filter(
      (entry): entry is [string, string] =>
        typeof entry[1] === 'string' && entry[1].trim() !== '' && Buffer.byteLength(entry[1]) <= 64,
    ),
  )
}
