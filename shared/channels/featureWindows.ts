export type FeatureWindowKind = 'settings' | 'research' | 'job'
export type SettingsSection =
  | 'general'
  | 'appearance'
  | 'data'
  | 'profile'
  | 'shortcut'
  | 'myvoice'
  | 'selection'
  | 'privacy'
  | 'about'
  | 'individuation'

export interface FeatureWindowRequests {
  'feature-window:open': (kind: FeatureWindowKind, section?: SettingsSection) => void
  'feature-window:close-settings': () => void
}
export interface FeatureWindowPushes {
  'settings:section': (section: SettingsSection) => void
  /** Shows the memories, from one of them on if it is named. */
  'settings:memory': (wish: { memId?: string }) => void
  /** Shows the list of downloads. */
  'settings:downloads': () => void
  /** Opens its dialog. */
  'settings:search-engine': () => void
}
