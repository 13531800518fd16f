/** The launcher and its window. */
export interface QuickAskNotices {
  /** To the size that has room for a conversation. */
  'quick-ask:grow': () => void
  'quick-ask:shrink': () => void
  'quick-ask:hide': () => void
  /** Whether the page shows a conversation; its window then stays when the user clicks elsewhere. */
  'quick-ask:chat-mode': (on: boolean) => void
}
export interface QuickAskPushes {
  'quick-ask:initial-state': () => void
}
