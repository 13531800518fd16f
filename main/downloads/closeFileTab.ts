import type { BrowserManager } from '../tabs/BrowserManager'
import { addressOf } from '../pages'

/** The shell still tells the tab's own end of loading. */
const SETTLING = 200

/** A tab that was opened for a file alone shows nothing once the file comes as a download. */
export function closeFileTab(tabs: BrowserManager, addresses: string[]): void {
  setTimeout(() => {
    const empty = tabs.tabs.find(({ url, page }) => addresses.includes(url) && /^(about:blank)?$/.test(addressOf(page)))
    if (empty && tabs.tabs.length > 1) tabs.closeTab(empty.id)
  }, SETTLING)
}
