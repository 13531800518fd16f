export type ShortcutAction = 'show' | 'screenshot'
export interface ShortcutEntry {
  /** The accelerator, such as "Alt+V"; empty when none is registered. */
  shortcut: string
  /** The label on the settings page. */
  name: string
}
export type ShortcutMap = Record<ShortcutAction, ShortcutEntry>
export interface ShortcutUpdateRequest {
  action: ShortcutAction
  newShortcut: string
}
export interface ShortcutUpdateResult {
  success: boolean
  shortcuts: ShortcutMap
  message: string
}

export interface ShortcutRequests {
  'shortcuts:get': () => ShortcutMap
}
export interface ShortcutNotices {
  'shortcuts:update': (request: ShortcutUpdateRequest) => void
  /** While a combination is being recorded, it must reach the page. */
  'shortcuts:recording': (isRecording: boolean) => void
}
export interface ShortcutPushes {
  'shortcuts:updated': (result: ShortcutUpdateResult) => void
  /** Another page changed one. */
  'shortcuts:changed': (shortcuts: ShortcutMap) => void
}
