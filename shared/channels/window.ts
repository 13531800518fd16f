/**
 * Types the messages about the window: requests, notices that return nothing, and a push that
 * carries whether it is maximized.
 */
export interface WindowRequests {
  /** Hides the main window (closes it on OpenHarmony). */
  'window:close': () => void
  'window:minimize': () => void
  'window:maximize': () => void
  'window:microphone': () => boolean
  'platform:name': () => string
}
export interface WindowNotices {
  'application:quit': () => void
  'window:toggle-full-screen': () => void
}
export interface WindowPushes {
  'window:maximized': (maximized: boolean) => void
}
