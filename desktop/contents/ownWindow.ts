import { browser } from '../chromium/browser'
import { runInExtension } from '../chromium/extension'

/**
 * Moves each page that isn't the first one of its window to a window of its own. Others may close meanwhile, such as those
 * that the host has refused.
 */
const SEPARATE = `chrome.tabs.getCurrent().then(async (own) => {
  const throwIfOpen = (id, error) => chrome.tabs.get(id).then(() => { throw error }, () => {})
  for (const { id, index } of await chrome.tabs.query({}))
    if (index > 0 && id !== own.id)
      await chrome.windows.create({ tabId: id, focused: false }).catch((error) => throwIfOpen(id, error))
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
