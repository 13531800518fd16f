import type { WebContents } from 'electron'
import { installContextMenu } from '../windows/contextMenu'
import { isRendererAddress } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'
import { openWindowAsTab } from '../tabs/newWindows'

/** What the panel's page opens becomes a tab; nothing takes the panel's own place. */
export function openPanelLinksAsTabs(manager: BrowserManager, panel: WebContents, onOpen = (): void => {}): void {
  panel.setWindowOpenHandler((details) => {
    const answer = openWindowAsTab(manager, panel, details)
    onOpen()
    return answer
  })
  panel.on('will-navigate', (event) => {
    if (!isRendererAddress(event.url)) event.preventDefault()
  })
  installContextMenu(panel, true)
}
