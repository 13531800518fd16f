import type { WebContents } from 'electron'
import { isBlank, whoAsks } from '../network/askers'
import { addressOf } from '../pages'

/** Characters. All tabs with their titles and icons go to the title bar at each change of one. */
export const LONGEST_TITLE = 1_000

/**
 * What a site's tab is called. No address stands beside the title of an empty document, whose words anybody may have
 * written: it is called by the site that has opened it.
 */
export function titleOf(page: WebContents): string {
  const address = addressOf(page)
  if (isBlank(address)) {
    const { isPageItself, site } = whoAsks(page)
    return (isPageItself && hostOf(site)) || 'about:blank'
  }
  // a page without a title would keep that of the last one
  return page.getTitle().slice(0, LONGEST_TITLE) || hostOf(address)
}

/** A document that a site has made itself lies below the site's own address, or has none. */
const hostOf = (address: string): string => URL.parse(address.replace(/^blob:/, ''))?.host || address
