/**
 * The module that counts usage, keeps what it counted in a queue and sends it. It comes from outside and isn't part of
 * this application: without one nothing is collected. This is all that the host asks of it.
 */
export interface StatisticsModule {
  createDesktopStatistics(options: StatisticsOptions): Promise<StatisticsClient> | StatisticsClient
  openQueue(file: string): Promise<StatisticsQueue> | StatisticsQueue
  /** Thrown by the account-session provider when the module should ask anew. */
  AccountRequestStaleError: new (message?: string) => Error
}

export interface StatisticsOptions {
  configuration: { applicationId: string; applicationKey: string; endpoint: string; verificationKey: string }
  platform: 'windows' | 'macos'
  businessClientType: number
  version: string
  queueDirectory: string
  metadata: Record<string, string>
  fetch: typeof fetch
  accountSession: (body: unknown, signal: AbortSignal) => Promise<{ binding: string }>
}

/** "enqueued" and "held" mean that the module keeps the report. */
export type ReportResult = { status?: string } | undefined
export const isAccepted = (result: ReportResult): boolean => result?.status === 'enqueued' || result?.status === 'held'

export interface ExperimentIdentity {
  subjectId?: string
  canCollect: boolean
  generation: number
}

export interface StatisticsClient {
  track(name: string, properties: object): Promise<ReportResult>
  trackSurface(
    surfaceId: string,
    name: string,
    properties: object,
    extra?: { experimentContext: object },
  ): Promise<ReportResult>
  trackExperimentExposure(surfaceId: string, experimentContext: object): Promise<ReportResult>
  trackSurfacePageView(surfaceId: string, pageKey: string, navigation: string): Promise<ReportResult>
  /** `isFinal`: the surface won't come back. */
  setSurfaceVisible(surfaceId: string, isVisible: boolean, isFinal?: boolean): Promise<void>
  setForeground(isForeground: boolean): Promise<void>
  recordSurfaceInteraction(surfaceId: string): Promise<boolean>
  checkpointActivity(): Promise<void>
  grantConsent(): Promise<void>
  withdrawConsent(): Promise<void>
  refreshAccountIdentity(): Promise<void>
  getExperimentIdentity(): ExperimentIdentity
  dispose(): Promise<void>
}

export interface StatisticsQueue {
  update(change: (state: Record<string, unknown>) => void): Promise<void> | void
  close(): Promise<void> | void
}

let statisticsModule: StatisticsModule | undefined

/** To be called before the first window opens. */
export function useStatisticsModule(module: StatisticsModule): void {
  statisticsModule = module
}
export const getStatisticsModule = (): StatisticsModule | undefined => statisticsModule
