/** The newest conversations, and the user's account, over the main window. */
import type { BrowserWindow, BrowserWindowConstructorOptions } from 'electron'
import type { MenuPanel } from '../../shared/channels/menuPanels'
import { logger } from '../log/logger'
import type { Feature } from '../mainWindow/Feature'
import { listen, ownPage, programRoute, safeSendToWebContents } from '../messages'
import { localRouteAddress, ownPages } from '../pages'
import { AttachedPanel } from '../windows/AttachedPanel'
import { bringToFront, createWindow } from '../windows/createWindow'

const HISTORY = { width: 250, height: 490, left: 20, top: 88 }
/** A click into the panel's own list or dialog may take the focus for a moment. */
const BLUR_PATIENCE = 150

export const installMenuPanels: Feature = (window) => {
  let isHeld = false
  const create = (route: string, title: string, options: BrowserWindowConstructorOptions): BrowserWindow => {
    const panel = createWindow(
      { title, bridge: 'settings', role: 'none', endsWithSession: true, colours: 'transparent', small: 'panel' },
      { resizable: false, minimizable: false, maximizable: false, movable: false, ...options },
    )
    const hideUnlessUsed = (): void => {
      if (!panel.isDestroyed() && !panel.isFocused() && !(isHeld && route === 'settings-panel')) panel.hide()
    }
    panel.on('blur', () => setTimeout(hideUnlessUsed, BLUR_PATIENCE))
    panel
      .loadURL(localRouteAddress(route))
      .catch((error: unknown) => logger.error(`Failed to load the panel ${route}:`, error))
    return panel
  }
  const panels: Record<MenuPanel, AttachedPanel> = {
    history: new AttachedPanel(window, {
      create: () =>
        create('history-panel', '历史对话', { width: HISTORY.width, height: HISTORY.height, alwaysOnTop: true }),
      place: ({ x, y }) => ({ x: x + HISTORY.left, y: y + HISTORY.top }),
    }),
    // as large as the main window, which its dialogs veil
    account: new AttachedPanel(window, {
      create: () => create('settings-panel', '账号', { ...window.getBounds(), enableLargerThanScreen: true }),
      place: ({ x, y }) => ({ x, y }),
    }),
  }
  const open = (name: MenuPanel): void => {
    const panel = panels[name].open()
    if (name === 'account') panel.setBounds(window.getBounds())
    bringToFront(panel)
  }
  return [
    () => Object.values(panels).forEach((panel) => panel.dispose()),
    listen('menu-panel:open', ownPage, (_message, name) => open(name)),
    listen('menu-panel:toggle', ownPage, (_message, name) => {
      if (panels[name].window?.isVisible()) panels[name].hide()
      else open(name)
    }),
    listen('menu-panel:close', ownPage, (_message, name) => panels[name].hide()),
    listen('menu-panel:hold', programRoute('settings-panel'), (_message, held) => {
      isHeld = held
    }),
    listen('history:list-changed', ownPage, () => {
      for (const page of ownPages('history-panel')) safeSendToWebContents(page, 'desk:conversations-changed')
    }),
  ]
}
