/** Usage statistics: what other parts of the host call. Nothing is collected without module, configuration and consent. */
import { app, type BrowserWindow, powerMonitor, type WebContents } from 'electron'
import type { DesktopAction } from '../../shared/statistics/events'
import { clientType } from '../client/clientType'
import { configuration } from '../configuration'
import { answer, anyPage } from '../messages'
import type { PageRequest } from '../pages'
import { platform } from '../platform'
import { mainStore } from '../store/mainStore'
import { HostReports } from './HostReports'
import { logFailure } from './logFailure'
import { createPageReports } from './pageReports'
import { createStatisticsState } from './state'
import { getStatisticsModule } from './statisticsModule'
import { CONSENT_KEY, StatisticsSession } from './StatisticsSession'
import { StatisticsSurfaces } from './StatisticsSurfaces'
import type { StatisticsRole } from './surfacePages'

export { CONSENT_KEY }
export type { StatisticsRole }

const RECHECK_INTERVAL = 300_000
const platformWords: Partial<Record<string, 'windows' | 'macos'>> = { win32: 'windows', darwin: 'macos' }
const platformWord = platformWords[platform.system]
const businessClientType = clientType === 6 ? 9 : clientType

const state = createStatisticsState()
const surfaces = new StatisticsSurfaces(state)
const reports = new HostReports(state)
const statisticsSession = new StatisticsSession(state, surfaces, reports, {
  store: mainStore,
  configuration,
  platform: platformWord,
  clientType: businessClientType,
  version: app.getVersion(),
  userData: app.getPath('userData'),
  getModule: getStatisticsModule,
  fetch: globalThis.fetch,
})
let rechecks: NodeJS.Timeout | undefined

/** Answers the pages and follows identity, consent and screen lock. To be called once, before the first window. */
export function setupStatisticsIpc(): void {
  if (rechecks) return
  const pages = createPageReports(state, surfaces, reports, { platform: platformWord, clientType: businessClientType })
  answer('statistics:context', anyPage, pages.context)
  answer('statistics:track', anyPage, pages.track)
  answer('statistics:page-view', anyPage, pages.pageView)
  answer('statistics:interaction', anyPage, pages.interaction)
  answer('statistics:chat-decision', anyPage, pages.chatDecision)

  for (const key of ['ssoSessionId', 'account_id', CONSENT_KEY]) mainStore.watch(key, () => statisticsSession.refresh())
  const follow = (change: Partial<StatisticsSurfaces>) => (): void => {
    Object.assign(surfaces, change)
    void surfaces.scheduleForegroundUpdate()
  }
  powerMonitor.on('lock-screen', follow({ isScreenLocked: true }))
  powerMonitor.on('unlock-screen', follow({ isScreenLocked: false }))
  powerMonitor.on('suspend', follow({ isAsleep: true }))
  powerMonitor.on('resume', follow({ isAsleep: false }))
  rechecks = setInterval(() => void statisticsSession.recheck().catch(logFailure), RECHECK_INTERVAL).unref()
  statisticsSession.refresh()
}

/** Lets a page report. `visible` tells whether the user sees the page within its window. */
export function registerStatisticsSurface(
  page: WebContents,
  role: StatisticsRole,
  window: BrowserWindow,
  visible: () => boolean = () => true,
): void {
  surfaces.register(page, role, window, visible)
}

/** Whether a request comes from the main frame of a registered page that is where it belongs. */
export const isRegisteredSurfaceSender = (request: PageRequest): boolean => surfaces.find(request) !== undefined

/** To be called when another page of a window comes to the front. */
export const scheduleForegroundUpdate = (): Promise<void> => surfaces.scheduleForegroundUpdate()

/** Reports the sign-in once the session that it started can be counted. */
export function scheduleLoginSuccessTrack(): void {
  if (mainStore.get(CONSENT_KEY) !== 'granted') return
  reports.awaitSignIn()
  void statisticsSession.settled().then(() => reports.trackLoginSuccess().catch(logFailure))
}

/** Resolves once collection follows the latest identity and consent. */
export const waitStatisticsSettled = (): Promise<void> => statisticsSession.settled()

export function trackMainDesktopAction(action: DesktopAction, result: 'success' | 'failed' | 'cancelled'): void {
  reports.trackAction(action, result).catch(logFailure)
}

/** To be called when a save begins; the answered function reports its outcome, once. */
export const createFileSaveResultTracker = (
  fileKind: 'image' | 'document' | 'audio' | 'video' | 'other',
): ((result: 'success' | 'cancelled' | 'failed') => void) =>
  reports.createResultTracker('desktop_file_save_result', { source: 'task_artifact', file_kind: fileKind })

export const createCaptureResultTracker = (
  entry: 'shortcut' | 'menu',
): ((result: 'success' | 'cancelled' | 'denied' | 'failed') => void) =>
  reports.createResultTracker('desktop_capture_result', { entry })

/** Hands over what is counted; the application must not wait for it for long. */
export async function shutdownStatistics(): Promise<void> {
  clearInterval(rechecks)
  await statisticsSession.shutdown()
}
