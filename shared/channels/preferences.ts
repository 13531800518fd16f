/**
 * Defines the settings that pages read and change one key at a time, each change being answered
 * with the whole record and a push carrying the whole record as well.
 */
export interface DesktopPreferences {
  linkOpenMode: 'smart' | 'internal' | 'external'
  /** Whole number from 1 to 6. */
  fontSizeLevel: number
  keepAwake: boolean
  runWhileLocked: boolean
  proxyMode: 'system' | 'direct'
}
/**
 * The type annotation demands every key, so a new preference doesn't compile until it has a
 * default here.
 */
export const DEFAULT_DESKTOP_PREFERENCES: DesktopPreferences = {
  linkOpenMode: 'smart',
  fontSizeLevel: 2,
  keepAwake: false,
  runWhileLocked: false,
  proxyMode: 'system',
}

export interface PreferencesRequests {
  'preferences:get': () => DesktopPreferences
  'preferences:set': (key: keyof DesktopPreferences, value: unknown) => DesktopPreferences
  /** A page tells whether one of its answers or tasks runs. */
  'preferences:activity': (running: boolean) => void
  'auto-start:get': () => boolean
  'auto-start:set': (enabled: boolean) => boolean
}
export interface PreferencesPushes {
  'preferences:changed': (preferences: DesktopPreferences) => void
}
