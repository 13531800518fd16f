/**
 * Who is asking for a window, a permission, another program or a download. Trust belongs to a page of ours, never to a
 * frame: a frame has none from the page around it, and none from its own address.
 */
import type { DownloadItem, WebContents, WebFrameMain } from 'electron'
import { addressOf, isRendererAddress } from '../pages'
import { isTrustedDomain, mayBeAnybodys } from './UrlSecurity'

export interface Asker {
  page: WebContents | null
  /** False for a frame, and whenever it may be one. */
  isPageItself: boolean
  /** The page is one of the page program, whoever asks in it. */
  isInOwnPage: boolean
  /** A page of the page program or of a trusted host asks, itself. */
  isTrusted: boolean
  /** The origin of the page; empty when it has none. */
  site: string
  /** What the user is told, and under which the answers are kept. It may be empty. */
  name: string
  /** Whether nobody else can ask under this name. Only then does an answer hold for later wishes. */
  isUnmistakable: boolean
}

/** What the shell tells about the frame that asks. */
interface AskingFrame {
  address: string
  isMainFrame: boolean
}

const openers = new WeakMap<WebContents, Asker>()

/** A new tab that leads to another program at once has no address; who opened it has one. */
export function rememberOpener(page: WebContents, opener: Asker): void {
  openers.set(page, opener)
  page.on('did-navigate', (_event, address) => {
    if (!isBlank(address)) openers.delete(page)
  })
}

/** Without `frame` the shell hasn't told which one asks, as for new windows: then it may be any that the page has. */
export function whoAsks(page: WebContents | null, frame?: AskingFrame): Asker {
  const shown = page ? addressOf(page) : ''
  const opener = page && isBlank(shown) && openers.get(page)
  if (opener) return { ...opener, page, isTrusted: false }

  const isInOwnPage = isRendererAddress(shown)
  const isPageItself = frame ? frame.isMainFrame : page?.mainFrame.frames.length === 0
  if (isPageItself) {
    // the page may have moved on since it asked
    const asking = frame?.address || shown
    // an empty document belongs to whoever has led the page to it
    const address = shown === 'about:blank' && isBlank(asking) ? page!.mainFrame.origin : asking
    const site = originOf(address)
    const isTrusted = isTrustedDomain(shown) && isTrustedDomain(address)
    return { page, isPageItself, isInOwnPage, isTrusted, site, name: site, isUnmistakable: isOnesOwn(address) }
  }
  const site = originOf(shown)
  const inner = originOf(frame?.address ?? '')
  // own pages have no origin, and the reports in them all come from one host
  const isUnmistakable = isOnesOwn(shown) && isOnesOwn(frame?.address ?? '')
  const name = site && inner ? `${site}（内嵌 ${inner}）` : site || (inner && `${inner}（内嵌网页）`)
  return { page, isPageItself, isInOwnPage, isTrusted: false, site, name, isUnmistakable }
}

/** A frame can also lead the whole page to a file: then only the item tells who began it. */
export function whoDownloads(page: WebContents, item: DownloadItem, frame: WebFrameMain | null): Asker {
  const origin = item.getInitiatorOrigin() // empty when the host began it
  const isMainFrame = !frame?.parent && (origin === '' || origin === page.mainFrame.origin)
  return whoAsks(page, { address: isMainFrame ? addressOf(page) : origin, isMainFrame })
}

/** The address of a page that has shown nothing yet. */
export const isBlank = (address: string): boolean => /^(about:blank)?$/.test(address)

/** Whether all pages of the address's origin come from the same people. */
const isOnesOwn = (address: string): boolean => originOf(address) !== '' && !mayBeAnybodys(address)

function originOf(address: string): string {
  const origin = URL.parse(address)?.origin ?? 'null'
  return origin === 'null' ? '' : origin
}
