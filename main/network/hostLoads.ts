import type { LoadURLOptions, WebContents } from 'electron'
import { whenDocumentEnds } from '../whenDocumentEnds'

/** None any more once a document has come: what that leads to is its own affair. */
const addresses = new WeakMap<WebContents, string | undefined>()

const normal = (address: string): string => (URL.parse(address)?.href ?? address).replace(/#.*$/, '')

/** Shows an address that the user has given the host. Should it be a file, no site has begun it. */
export function loadForUser(page: WebContents, address: string, options?: LoadURLOptions): Promise<void> {
  if (!addresses.has(page)) whenDocumentEnds(page, () => addresses.set(page, undefined))
  addresses.set(page, normal(address))
  return page.loadURL(address, options)
}

/** Whether the page was led to the file by `loadForUser`; that holds for one file. */
export function isForUser(page: WebContents, address: string): boolean {
  const isWanted = addresses.get(page) === normal(address)
  if (isWanted) addresses.set(page, undefined)
  return isWanted
}
