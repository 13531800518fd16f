export type AppearancePreference = 'light' | 'dark' | 'system'

export interface DesktopAppearance {
  preference: AppearancePreference
  resolved: 'light' | 'dark'
}

export interface AppearanceRequests {
  'appearance:set': (preference: AppearancePreference) => DesktopAppearance
}
export interface AppearanceSyncRequests {
  /** Asked by every bridge script while it loads, so that a page has its colours before it draws. */
  'appearance:initial': () => DesktopAppearance
}
export interface AppearancePushes {
  'appearance:changed': (appearance: DesktopAppearance) => void
}
