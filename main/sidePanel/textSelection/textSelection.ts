import type { WebContentsView } from 'electron'
import { logger } from '../../log/logger'
import { installSelectionAssist, placePill } from './selectionAssist'

const OWN_PAGE_MARKS = ['localhost', '127.0.0.1', 'file://', 'Ondrel://', '#/']

/** Whether the address is that of an outside site, where selected text can be handed to the assistant. */
export const hasSelectionAssist = (address: string): boolean =>
  /^https?:\/\//.test(address) && !OWN_PAGE_MARKS.some((mark) => address.includes(mark))

/** The script waits for the end of a load: by then the tab may show an own page, which is none of its business. */
const buildTextSelectionScript = (): string =>
  `if (location.protocol.startsWith('http')) (${installSelectionAssist.toString()})(${placePill.toString()})`

/** To be called after every navigation and every load; a document takes the script once. */
export async function injectTextSelectionScript({ webContents }: WebContentsView, address: string): Promise<void> {
  if (!hasSelectionAssist(address)) return
  try {
    await webContents.executeJavaScript(buildTextSelectionScript())
  } catch (error) {
    logger.error('❌ Failed to inject text selection script:', error)
  }
}
