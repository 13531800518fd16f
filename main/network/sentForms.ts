/**
 * Forms that sites send by leading the whole page on. When no answer comes, what was typed is in the old page alone: the
 * browser would put an error page in its place, and a plain visit to the address isn't what the form has asked for.
 */
import { type OnBeforeSendHeadersListenerDetails, type OnErrorOccurredListenerDetails, webContents } from 'electron'
import type { WebContents } from 'electron'

/**
 * The page has gone elsewhere, or somebody has answered and named an address to which nobody may follow. The way back to an
 * answer that nobody has kept sends nothing.
 */
const IS_NO_LOSS = /^net::ERR_(ABORTED|CACHE_MISS|\w*REDIRECTS?)$/

const isVisit = (method: string): boolean => method === 'GET' || method === 'HEAD'

/** The last address to which each page was to go, if a form was sent there. */
const sentTo = new WeakMap<WebContents, string>()
const listeners = new WeakMap<WebContents, (address: string) => void>()

/** Calls `tell` before an error page takes the place of a page whose form got no answer: `stop` keeps the page. */
export const onUnansweredForm = (page: WebContents, tell: (address: string) => void): void =>
  void listeners.set(page, tell)

/** Whether the page was led to this address by a form. A failed load doesn't tell it. */
export const isSentForm = (page: WebContents, address: string): boolean => sentTo.get(page) === withoutPlace(address)

/** To be called for each request, also when it is redirected. */
export function followSentForm({ webContentsId, resourceType, url, method }: OnBeforeSendHeadersListenerDetails): void {
  const page = resourceType === 'mainFrame' && pageOf(webContentsId)
  if (!page) return
  if (isVisit(method)) sentTo.delete(page)
  else sentTo.set(page, withoutPlace(url))
}

export function reportUnansweredForm(request: OnErrorOccurredListenerDetails): void {
  const { webContentsId, resourceType, url, method, error } = request
  const page = resourceType === 'mainFrame' && !isVisit(method) && !IS_NO_LOSS.test(error) && pageOf(webContentsId)
  // once an answer has begun, its page is there
  if (page && page.isWaitingForResponse()) listeners.get(page)?.(url)
}

const pageOf = (id: number | undefined): WebContents | undefined =>
  id === undefined ? undefined : webContents.fromId(id)

const withoutPlace = (address: string): string => address.split('#', 1)[0]!
