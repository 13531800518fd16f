/** Calls that the bridge objects offer although no part of the host answers or sends them yet. */
export interface UnansweredRequests {
  /** Outside sites may ask for it. */
  'notification:show': (notification: unknown) => void
  'history:select-item': (item: unknown) => void
  'history:search-term': (term: string) => void
}
export interface UnansweredPushes {
  'splitter:resized': (position: unknown) => void
}
