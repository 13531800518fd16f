export interface ClientRequests {
  'client:version': () => string
  /** The installer channel, empty when there is none. */
  'client:channel': () => string
  'client:platform': () => 'win' | 'mac' | 'ohos'
}
export interface ClientNotices {
  /** Sent after sign-in and sign-out. */
  'client:credentials-refreshed': () => void
}
