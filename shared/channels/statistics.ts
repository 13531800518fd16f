/**
 * Types the statistics messages: requests bring back an answer, notices go out without one, and
 * pushes tell pages of events. The context hands out a generation number, and each report,
 * question and page view carries one, as does the push about a changed session. The context can be
 * null, so a caller has to check for that before it reads the number.
 */
export interface StatisticsContext {
  owner: 'desktop'
  generation: number
  surfaceId: string
  pageKey: string
  platform: 'windows' | 'macos'
  /** 8 Windows, 9 macOS on x64, 10 macOS on arm64. */
  businessClientType: 8 | 9 | 10
  canCollect: boolean
  accountReady: boolean
}
export interface ChatRouteDecision {
  route: 'v2' | 'legacy'
  handle?: string
}
export interface TelemetryRelayEvent {
  eid: string
  params: Record<string, unknown>
  mid: string
}

export interface StatisticsRequests {
  'statistics:context': () => StatisticsContext | null
  'statistics:track': (report: {
    generation: number
    name: string
    properties: Record<string, unknown>
    requestHandle?: string
  }) => boolean
  'statistics:chat-decision': (question: { generation: number; chatKey: string }) => ChatRouteDecision
  'statistics:page-view': (view: { generation: number; navigationId: string; pageKey?: string }) => boolean
  'statistics:interaction': (report: { generation: number }) => boolean
}
/**
 * The event has the same shape as in `telemetry:event`, so it can be passed on unchanged.
 */
export interface StatisticsNotices {
  'telemetry:relay': (event: TelemetryRelayEvent) => void
}
export interface StatisticsPushes {
  'telemetry:event': (event: TelemetryRelayEvent) => void
  /** The signed-in session changed: pages drop running streams and load their lists again. */
  'statistics:session-changed': (session: { generation: number }) => void
}
