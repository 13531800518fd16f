/** Small panels over the main window, which open when a page asks for them. */
export type MenuPanel = 'history' | 'account'

export interface MenuPanelNotices {
  'menu-panel:open': (panel: MenuPanel) => void
  'menu-panel:toggle': (panel: MenuPanel) => void
  'menu-panel:close': (panel: MenuPanel) => void
  /** While it shows a dialog, the account panel stays though the user turns to another window. */
  'menu-panel:hold': (isHeld: boolean) => void
}
