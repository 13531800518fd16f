import type { Feature } from '../mainWindow/Feature'
import { AiChatManager } from './AiChatManager'
import { LayoutManager } from './LayoutManager'
import { setupSidePanelHandlers } from './requests'
import { followSelections } from './textSelection/textSelection'

export const installSidePanel: Feature = (window, tabs) => {
  const panel = new AiChatManager(window)
  const layout = new LayoutManager(window, tabs, panel)
  layout.adjustLayout()
  tabs.on('created', followSelections)
  return [...setupSidePanelHandlers(tabs, layout), () => panel.cleanup()]
}
