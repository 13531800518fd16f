import { logger } from '../log/logger'
import { answer, listen, ownPage, safeSendToWebContents } from '../messages'
import { addressOf, isMainFrame } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'
import type { LayoutManager } from './LayoutManager'

/** Outside sites may toggle the panel, set its width and hand it selected text. */
export const setupSidePanelHandlers = (tabs: BrowserManager, layout: LayoutManager): Array<() => void> => [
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
  listen('tab:text-selected', isMainFrame, ({ sender }, message: unknown) => {
    const tab = tabs.getTabByWebContentsId(sender.id)
    const text = (message as { text?: unknown } | null)?.text
    if (!tab || typeof text !== 'string') return
    logger.info(`Text selected in tab ${tab.id}: ${text.slice(0, 100)}...`, addressOf(sender))
    layout.openAiChat()
    safeSendToWebContents(layout.getPanelView().webContents, 'side-panel:quote', text)
  }),
]
