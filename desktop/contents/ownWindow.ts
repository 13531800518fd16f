import { browser } from '../chromium/browser'
import { runInExtension } from '../chromium/extension'

/** Moves each page that isn't the first one of its window to a window of its own. */
const SEPARATE = `chrome.tabs.getCurrent().then(async (own) => {
  for (const tab of await chrome.tabs.query({}))
    if (tab.index > 0 && tab.id !== own.id) await chrome.windows.create({ tabId: tab.id, focused: false })
})`
const ATTEMPTS = 50
const INTERVAL = 20

/** Chromium puts what a page opens beside that page, and draws only one of the pages in a window. */
export async function giveOwnWindow(targetId: string): Promise<void> {
  for (let attempt = 1; attempt < ATTEMPTS; attempt++) {
    // it is made before it gets its place
    if (await browser.send('Browser.getWindowForTarget', { targetId }).catch(() => undefined)) break
    await new Promise((resolve) => setTimeout(resolve, INTERVAL))
  }
  await runInExtension(SEPARATE)
}
