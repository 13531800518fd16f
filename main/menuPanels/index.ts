/** The newest conversations, and the user's account, over the main window. */
import { type BrowserWindow, type BrowserWindowConstructorOptions, clipboard } from 'electron'
import { ACCOUNT_PANEL_CONTENTS, type AccountPanelContent, type MenuPanel } from '../../shared/channels/menuPanels'
import type { Feature } from '../mainWindow/Feature'
import { answer, listen, ownPage, programRoute, safeSendToWebContents } from '../messages'
import { ownPages } from '../pages'
import { AttachedPanel } from '../windows/AttachedPanel'
import { bringToFront, createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { answerAccountPanelStore, DONE } from './accountPanelStore'

const HISTORY = { width: 250, height: 490, left: 20, top: 88 }
/** A click into the panel's own list or dialog may take the focus for a moment. */
const BLUR_PATIENCE = 150

export const installMenuPanels: Feature = (window) => {
  let isHeld = false
  let content: AccountPanelContent = 'settings'
  const create = (route: string, title: string, options: BrowserWindowConstructorOptions): BrowserWindow => {
    const panel = createWindow(
      { title, bridge: 'settings', role: 'none', endsWithSession: true, colours: 'transparent', small: 'panel' },
      { resizable: false, minimizable: false, maximizable: false, movable: false, ...options },
    )
    const hideUnlessUsed = (): void => {
      if (!panel.isDestroyed() && !panel.isFocused() && !(isHeld && route === 'settings-panel')) panel.hide()
    }
    panel.on('blur', () => setTimeout(hideUnlessUsed, BLUR_PATIENCE))
    // whoever held it open may have ended without a word
    if (route === 'settings-panel') isHeld = false
    void loadRoute(panel.webContents, route)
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
  const open = (name: MenuPanel, wanted?: AccountPanelContent) => {
    const panel = panels[name].open()
    if (name === 'account') {
      if (wanted && ACCOUNT_PANEL_CONTENTS.includes(wanted)) content = wanted
      safeSendToWebContents(panel.webContents, 'account-panel:prepare', content)
      panel.setBounds(window.getBounds())
    }
    bringToFront(panel)
    return DONE
  }
  return [
    () => Object.values(panels).forEach((panel) => panel.dispose()),
    ...answerAccountPanelStore(panels.account),
    answer('menu-panel:open', ownPage, (_request, name, wanted) => open(name, wanted)),
    answer('menu-panel:toggle', ownPage, (_request, name, wanted) => {
      const showsWanted = panels[name].window?.isVisible() && (name === 'history' || wanted === content)
      if (!showsWanted) return open(name, wanted)
      panels[name].hide()
      return DONE
    }),
    answer('account-panel:content', ownPage, () => content),
    answer('account-panel:copy', ownPage, async (_request, text) => {
      await clipboard.writeText(text)
      return DONE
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
