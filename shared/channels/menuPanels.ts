/** Small panels over the main window, which open when a page asks for them. */
export type MenuPanel = 'history' | 'account'

/** What the account panel shows: its card, or with "feedback" nothing but the area that closes it. */
export const ACCOUNT_PANEL_CONTENTS = ['settings', 'feedback'] as const
export type AccountPanelContent = (typeof ACCOUNT_PANEL_CONTENTS)[number]

/** Kept for the pages that ask. Only `alwaysOnTop` has an effect: the panel always covers the main window. */
export interface SettingsWindowConfig {
  position: string
  offset: { x: number; y: number }
  autoHide: boolean
  alwaysOnTop: boolean
}

type Preferences = Record<string, unknown>
interface Done {
  success: true
}

export interface MenuPanelRequests {
  /** Without a content the account panel shows the one that it had. */
  'menu-panel:open': (panel: MenuPanel, content?: AccountPanelContent) => Done
  /** The account panel hides only when it shows the content that is named. */
  'menu-panel:toggle': (panel: MenuPanel, content?: AccountPanelContent) => Done
  'account-panel:content': () => AccountPanelContent
  'account-panel:get-config': () => SettingsWindowConfig
  'account-panel:set-config': (changes: Partial<SettingsWindowConfig>) => Done
  'account-panel:set-position': (position: string, offset?: SettingsWindowConfig['offset']) => Done
  'account-panel:get-preferences': () => Preferences
  'account-panel:set-preferences': (preferences: Preferences) => Done
  'account-panel:reset-preferences': () => Done
  'account-panel:copy': (text: string) => Done
}

export interface MenuPanelNotices {
  'menu-panel:close': (panel: MenuPanel) => void
  /** While it shows a dialog, the account panel stays though the user turns to another window. */
  'menu-panel:hold': (isHeld: boolean) => void
}

export interface MenuPanelPushes {
  /** The account panel is about to be shown. */
  'account-panel:prepare': (content: AccountPanelContent) => void
  'account-panel:preferences-updated': (preferences: Preferences) => void
}
