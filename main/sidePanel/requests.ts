import { answer, ownPage, type SenderRule } from '../messages'
import { PRESS_LASTS, takePress } from '../network/presses'
import { isMainFrame } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'
import type { LayoutManager } from './LayoutManager'

/**
 * Outside sites may toggle the panel and set its width, as long as the user sees them. The panel takes the keyboard: so it
 * opens only after a press in the site.
 */
export function setupSidePanelHandlers(layout: LayoutManager, tabs: BrowserManager): Array<() => void> {
  const shownPage: SenderRule = (request) =>
    ownPage(request) || (isMainFrame(request) && request.sender === tabs.getActiveTab()?.page)
  const pressedPage: SenderRule = (request) =>
    ownPage(request) || (shownPage(request) && takePress(request.sender, PRESS_LASTS))

  return [
    answer('side-panel:toggle', pressedPage, () => {
      layout.toggleAIChat()
      return { success: true }
    }),
    answer('side-panel:width', shownPage, (_request, width) => {
      layout.setAiChatWidth(width)
      return { success: true }
    }),
    answer('side-panel:drag-edge', ownPage, (_request, grip) => layout.dragEdge(grip)),
    answer('side-panel:visible', ownPage, () => layout.getAiChatVisibility()),
    answer('side-panel:show', ownPage, () => layout.openAiChat()),
    answer('side-panel:hide', ownPage, () => {
      layout.handleAiChatToggle(false)
      return { success: true }
    }),
  ]
}
