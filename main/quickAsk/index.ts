/*
 * Sets up the launcher window and puts it among the shared quick tools, where tray, shortcuts and
 * pages reach it. Its page steers it by messages for growing, shrinking, hiding and chat mode. The
 * returned list holds the window's removal, the identity watch and these listeners.
 */
import type { Feature } from '../mainWindow/Feature'
import { showMainWindow } from '../mainWindow/bringForward'
import { listen, programRoute, type SenderRule } from '../messages'
import { quickTools } from '../quickTools/quickTools'
import { watchIdentity } from '../session/identity'
import { openPanelLinksAsTabs } from '../sidePanel/panelLinks'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { QuickClientWindowManager } from './QuickClientWindowManager'

export const installQuickAsk: Feature = (_window, tabs) => {
  const launcher = new QuickClientWindowManager((page) => openPanelLinksAsTabs(tabs, page, showMainWindow))
  quickTools.quickClient = launcher
  afterFirstPage('quickClient', 800, () => launcher.createQuickClientWindow())

  const isOnRoute = programRoute('quickclient')
  // The route alone would admit another page that shows it. The launcher's page is looked up at
  // each message, because a closed window is replaced by a new one.
  const fromLauncher: SenderRule = (request) => isOnRoute(request) && request.sender === launcher.getPage()
  return [
    () => launcher.getWindow()?.destroy(),
    // nobody is left whose questions it could ask
    watchIdentity(() => {
      // The watch also fires on sign-in and on a changed account, so the session key decides.
      if (!mainStore.get('ssoSessionId')) launcher.hide()
    }),
    listen('quick-ask:grow', fromLauncher, () => launcher.expandWindow()),
    listen('quick-ask:shrink', fromLauncher, () => launcher.collapseLater()),
    listen('quick-ask:hide', fromLauncher, () => launcher.hide()),
    listen('quick-ask:chat-mode', fromLauncher, (_message, on: unknown) => launcher.setChatMode(on === true)),
  ]
}
