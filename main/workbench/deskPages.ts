/** Which pages count as the desk: a tab that shows the page program's desk route, whatever a title or address claims. */
import type { WebContents } from 'electron'
import { isOnRoute } from '../../shared/pageProgram'
import { programPage, programRoute, type SenderRule } from '../messages'
import { isRendererAddress } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'

const isDesk = (address: string): boolean => isRendererAddress(address) && isOnRoute(address, 'desk')

const isOnDeskRoute = programRoute('desk')

export const deskPage =
  (tabs: BrowserManager): SenderRule =>
  (request) =>
    isOnDeskRoute(request) && tabs.getTabByWebContentsId(request.sender.id) !== undefined

export const titleBarPage =
  ({ mainWindow }: BrowserManager): SenderRule =>
  (request) =>
    programPage(request) && request.sender === mainWindow.webContents

export function activeDeskPage(tabs: BrowserManager): WebContents | undefined {
  const tab = tabs.getActiveTab()
  return tab && isDesk(tab.url) ? tab.page : undefined
}
