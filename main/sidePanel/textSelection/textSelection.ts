import type { WebContents } from 'electron'
import { logger } from '../../log/logger'
import type { BrowserTab } from '../../tabs/BrowserTab'
import { installSelectionAssist, placePill } from './selectionAssist'

const OWN_PAGE_MARKS = ['localhost', '127.0.0.1', 'file://', 'Ondrel://', '#/']

/** Whether the address is that of an outside site, where selected text can be handed to the assistant. */
export const hasSelectionAssist = (address: string): boolean =>
  /^https?:\/\//.test(address) && !OWN_PAGE_MARKS.some((mark) => address.includes(mark))

/** The script waits for the end of a load: by then the tab may show an own page, which is none of its business. */
const buildTextSelectionScript = (): string =>
  `if (location.protocol.startsWith('http')) (${installSelectionAssist.toString()})(${placePill.toString()})`

/** Offers the assistant beside selected text, on every outside site that the tab shows. */
export function followSelections({ view: { webContents: page } }: BrowserTab): void {
  page.on('did-navigate', (_event, address) => void injectTextSelectionScript(page, address))
  page.on('did-finish-load', () => void injectTextSelectionScript(page, page.getURL()))
}

/** A document takes the script once. */
async function injectTextSelectionScript(page: WebContents, address: string): Promise<void> {
  if (!hasSelectionAssist(address)) return
  try {
    await page.executeJavaScript(buildTextSelectionScript())
  } catch (error) {
    logger.error('❌ Failed to inject text selection script:', error)
  }
}
