import type { Feature } from '../mainWindow/Feature'
import { listen, programRoute, type SenderRule } from '../messages'
import { quickTools } from '../quickTools/quickTools'
import { watchIdentity } from '../session/identity'
import { afterFirstPage } from '../startup/afterFirstPage'
import { mainStore } from '../store/mainStore'
import { QuickClientWindowManager } from './QuickClientWindowManager'

export const installQuickAsk: Feature = () => {
  const launcher = new QuickClientWindowManager()
  quickTools.quickClient = launcher
  afterFirstPage('quickClient', 800, () => launcher.createQuickClientWindow())

  const isOnRoute = programRoute('quickclient')
  const fromLauncher: SenderRule = (request) => isOnRoute(request) && request.sender === launcher.getPage()
  return [
    () => launcher.getWindow()?.destroy(),
    // nobody is left whose questions it could ask
    watchIdentity(() => {
      if (!mainStore.get('ssoSessionId')) launcher.hide()
    }),
    listen('quick-ask:grow', fromLauncher, () => launcher.expandWindow()),
    listen('quick-ask:shrink', fromLauncher, () => launcher.collapseLater()),
    listen('quick-ask:hide', fromLauncher, () => launcher.hide()),
    listen('quick-ask:chat-mode', fromLauncher, (_message, on: unknown) => launcher.setChatMode(on === true)),
  ]
}
