import type { WebContents } from 'electron'
import { LONGEST_QUOTE } from '../../../shared/channels/sidePanel'
import { logger } from '../../log/logger'
import { addressOf } from '../../pages'
import { installSelectionAssist, placePill, readSelection } from './selectionAssist'

const OWN_PAGE_MARKS = ['localhost', '127.0.0.1', 'file://', 'Ondrel://', '#/']

/** Whether the address is that of an outside site, where selected text can be handed to the assistant. */
export const hasSelectionAssist = (address: string): boolean =>
  /^https?:\/\//.test(address) && !OWN_PAGE_MARKS.some((mark) => address.includes(mark))

/** Any number but those of the page's own world and of the bridge script's. */
const WORLD = 1001
/** One character more than is quoted tells that there was more. */
const LIMIT = LONGEST_QUOTE + 1

/** The script waits for the end of a load: by then the tab may show an own page, which is none of its business. */
const INSTALL = `
  globalThis.nextPress ??= location.protocol.startsWith('http')
    ? (${installSelectionAssist.toString()})(${placePill.toString()}, ${readSelection.toString()}, ${LIMIT})
    : undefined`

/** Offers the assistant beside selected text, on every outside site that the page shows. */
export function followSelections(page: WebContents, onText: (text: string) => void): void {
  page.on('did-finish-load', () => {
    if (!hasSelectionAssist(addressOf(page))) return
    offerAssist(page, onText).catch((error: unknown) => logger.info('Text selection ended:', error))
  })
}

/** Goes on until another document takes the place of this one. */
async function offerAssist(page: WebContents, onText: (text: string) => void): Promise<void> {
  const run = (code: string): Promise<unknown> => page.executeJavaScriptInIsolatedWorld(WORLD, [{ code }])
  if (!(await run(`${INSTALL}; Boolean(nextPress)`))) return
  for (;;) {
    const text = await run('nextPress()')
    if (typeof text !== 'string') return
    if (text) onText(text)
  }
}
