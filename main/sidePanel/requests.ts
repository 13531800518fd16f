import { answer, ownPage } from '../messages'
import { isMainFrame } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'

/** Outside sites may toggle the panel and set its width. */
export const setupSidePanelHandlers = (manager: BrowserManager): Array<() => void> => [
  answer('side-panel:toggle', isMainFrame, () => {
    manager.layoutManager?.toggleAIChat()
    return { success: true }
  }),
  answer('side-panel:width', isMainFrame, (_request, width) => {
    manager.layoutManager?.setAiChatWidth(width)
    return { success: manager.layoutManager !== undefined }
  }),
  answer('side-panel:visible', ownPage, () => manager.layoutManager?.getAiChatVisibility()),
  answer('side-panel:show', ownPage, () => manager.openAiChat()),
  answer('side-panel:hide', ownPage, () => {
    manager.layoutManager?.handleAiChatToggle(false)
    return { success: true }
  }),
]
