import type { DesktopAction } from '../../shared/statistics/events'
import { logFailure } from './logFailure'
import { rememberSession, type StatisticsState } from './state'
import type { StatisticsClient } from './statisticsModule'

/** Events that the host itself reports; they belong to no page. */
export class HostReports {
  private launch: Promise<void> | undefined
  private isLaunchReported = false
  private waitingSignIn: number | undefined

  constructor(private readonly state: StatisticsState) {}

  /** Once for each run of the application. */
  trackAppLaunch(): Promise<void> {
    const { client, canCollect } = this.state
    if (this.isLaunchReported || !client || !canCollect) return Promise.resolve()
    this.launch ??= this.reportLaunch(client).finally(() => {
      this.launch = undefined
    })
    return this.launch
  }

  private async reportLaunch(client: StatisticsClient): Promise<void> {
    const isSameSession = rememberSession(this.state)
    const result = await client.track('app_launch', { entry_type: 'normal' })
    this.isLaunchReported = isSameSession() && result?.status === 'enqueued'
  }

  /** The sign-in is reported once the session that it starts can be counted. */
  awaitSignIn(): void {
    this.waitingSignIn = this.state.generation
  }

  async trackLoginSuccess(): Promise<void> {
    const { client, canCollect, generation } = this.state
    if (this.waitingSignIn !== generation) {
      this.waitingSignIn = undefined
      return
    }
    if (!client || !canCollect || !client.getExperimentIdentity().subjectId) return
    this.waitingSignIn = undefined
    await client.track('desktop_login_success', {})
  }

  async trackAction(action: DesktopAction, result: 'success' | 'failed' | 'cancelled'): Promise<void> {
    if (this.state.canCollect) await this.state.client?.track('desktop_action', { action, result })
  }

  /** Reports one outcome, unless the session has changed since the work began. */
  createResultTracker<Result extends string>(name: string, facts: object): (result: Result) => void {
    const { client } = this.state
    const isSameSession = rememberSession(this.state)
    let isSettled = false
    return (result) => {
      if (isSettled) return
      isSettled = true
      if (this.state.canCollect && isSameSession()) client?.track(name, { ...facts, result }).catch(logFailure)
    }
  }
}
