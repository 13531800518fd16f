import type { Feature } from '../mainWindow/Feature'
import { safeSendToWebContents } from '../messages'
import { pageOf } from '../windows/createView'
import { AiChatManager } from './AiChatManager'
import { LayoutManager } from './LayoutManager'
import { setupSidePanelHandlers } from './requests'
import { followSelections } from './textSelection/textSelection'

/** So long after the title bar's page, in milliseconds, the desk is there as well. */
const AFTER_THE_DESK = 500

export const installSidePanel: Feature = (window, tabs) => {
  const panel = new AiChatManager(window)
  const layout = new LayoutManager(window, tabs, panel)
  layout.adjustLayout()
  window.webContents.once('did-finish-load', () => setTimeout(() => panel.load(), AFTER_THE_DESK))
  tabs.on('created', ({ page }) =>
    followSelections(page, (text) => {
      layout.openAiChat()
      panel.getView().webContents.focus() // what is typed next is the question
      void panel.load().then(() => safeSendToWebContents(pageOf(panel.getView()), 'side-panel:quote', text))
    }),
  )
  return [...setupSidePanelHandlers(layout, tabs), () => panel.cleanup()]
}
