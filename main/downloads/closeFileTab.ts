import type { DownloadItem, WebContents } from 'electron'
import { isBlank } from '../network/askers'
import { addressOf } from '../pages'
import type { BrowserManager } from '../tabs/BrowserManager'

/** The shell still tells the tab's own end of loading. */
const SETTLING = 200

/** A tab that was opened for a file alone stays empty when the file comes as a download. */
export function closeFileTab(tabs: BrowserManager, item: DownloadItem, page: WebContents | null): void {
  const tab = page && tabs.getTabByWebContentsId(page.id)
  if (!tab || ![item.getURL(), ...item.getURLChain()].includes(tab.url)) return
  setTimeout(() => {
    const isEmpty = isBlank(addressOf(tab.page))
    if (isEmpty && tabs.tabs.includes(tab) && tabs.tabs.length > 1) tabs.closeTab(tab.id)
  }, SETTLING)
}
