import type { TabResult } from './tabs'

export interface NetworkStatus {
  online: boolean
}

export interface NetworkRequests {
  /** Asks the service anew. */
  'network:check': () => NetworkStatus
  /** As last established. */
  'network:status': () => NetworkStatus
  /** Shows the desk in the active tab. */
  'network:show-desk': () => TabResult
}
export interface NetworkPushes {
  'network:changed': (status: NetworkStatus) => void
  /** To every page of the application. */
  'network:restored': () => void
}
