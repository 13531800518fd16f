import type { Feature } from '../mainWindow/Feature'
import { safeSendToWebContents } from '../messages'
import { AiChatManager } from './AiChatManager'
import { LayoutManager } from './LayoutManager'
import { setupSidePanelHandlers } from './requests'
import { followSelections } from './textSelection/textSelection'

export const installSidePanel: Feature = (window, tabs) => {
  const panel = new AiChatManager(window)
  const layout = new LayoutManager(window, tabs, panel)
  layout.adjustLayout()
  tabs.on('created', ({ page }) =>
    followSelections(page, (text) => {
      layout.openAiChat()
      safeSendToWebContents(layout.getPanelView().webContents, 'side-panel:quote', text)
    }),
  )
  return [...setupSidePanelHandlers(layout), () => panel.cleanup()]
}
