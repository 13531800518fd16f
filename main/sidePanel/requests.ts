import { answer, ownPage } from '../messages'
import { isMainFrame } from '../pages'
import type { LayoutManager } from './LayoutManager'

/** Outside sites may toggle the panel and set its width. */
export const setupSidePanelHandlers = (layout: LayoutManager): Array<() => void> => [
  answer('side-panel:toggle', isMainFrame, () => {
    layout.toggleAIChat()
    return { success: true }
  }),
  answer('side-panel:width', isMainFrame, (_request, width) => {
    layout.setAiChatWidth(width)
    return { success: true }
  }),
  answer('side-panel:visible', ownPage, () => layout.getAiChatVisibility()),
  answer('side-panel:show', ownPage, () => layout.openAiChat()),
  answer('side-panel:hide', ownPage, () => {
    layout.handleAiChatToggle(false)
    return { success: true }
  }),
]
