import type { WebContents } from 'electron'
import { isBlank, whoAsks } from '../network/askers'
import { addressOf } from '../pages'

/** Characters. All tabs with their titles and icons go to the title bar at each change of one. */
export const LONGEST_TITLE = 1_000

/**
 * What a site's tab is called. No address stands beside the title of a document that belongs to no site, and anybody may
 * have written its words: an empty one is called by the site that has opened it.
 */
export function titleOf(page: WebContents): string {
  const isSites = /^(blob:)?https?:/.test(addressOf(page))
  // a page without a title would keep that of the last one
  return (isSites && page.getTitle().slice(0, LONGEST_TITLE)) || siteOf(page)
}

/** Whose page it is, as far as anybody knows. */
export function siteOf(page: WebContents): string {
  const address = addressOf(page)
  if (!isBlank(address)) return hostOf(address)
  const { isPageItself, site } = whoAsks(page)
  return (isPageItself && hostOf(site)) || 'about:blank'
}

/** A document that a site has made itself lies below the site's own address, or has none. */
const hostOf = (address: string): string => URL.parse(address.replace(/^blob:/, ''))?.host || address
