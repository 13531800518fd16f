import type { LoadURLOptions, WebContents } from 'electron'

const addresses = new WeakMap<WebContents, string>()

const normal = (address: string): string => (URL.parse(address)?.href ?? address).replace(/#.*$/, '')

/** Shows an address that the user has given the host. Should it be a file, no site has begun it. */
export async function loadForUser(page: WebContents, address: string, options?: LoadURLOptions): Promise<void> {
  addresses.set(page, normal(address))
  await page.loadURL(address, options)
  // another document has come, and what it leads to is its own affair
  addresses.delete(page)
}

/** Whether the page was led to the file by `loadForUser`; that holds for one file. */
export function isForUser(page: WebContents, address: string): boolean {
  const isWanted = addresses.get(page) === normal(address)
  if (isWanted) addresses.delete(page)
  return isWanted
}
