/** Tells the system's own pages from outside sites. */
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import { type WebContents, webContents, type WebFrameMain } from 'electron'
import { isOnRoute, isPageProgram } from '../shared/pageProgram'
import { configuration } from './configuration'
import { missingTools, platform } from './platform'

/**
 * The built page program; the host's own bundle lies in `dist/main`. Own pages are loaded by this address and known by it:
 * the shell's `loadFile` would write "~", "%" and brackets in it otherwise.
 */
export const pageProgramAddress = pathToFileURL(join(__dirname, '../renderer/index.html')).href

export const localRouteAddress = (route: string, query = ''): string =>
  `${pageProgramAddress}${query && `?${query}`}#/${route}`

export const bridgeScript = (name: 'tab' | 'index' | 'settings' | 'capture'): string =>
  join(__dirname, `../bridge/${name}.cjs`)

export interface PageRequest {
  sender: WebContents
  senderFrame: WebFrameMain | null
}

export const isRendererAddress = (address: string): boolean => isPageProgram(address, pageProgramAddress)

/** What the page shows. `getURL` names already the address to which the host moves it, and the page may refuse to go. */
export function addressOf(page: WebContents): string {
  try {
    return page.isDestroyed() ? '' : page.mainFrame.url
  } catch {
    return '' // its process has ended
  }
}

export const isRendererPage = (page: WebContents): boolean => isRendererAddress(addressOf(page))

/** All open pages of the page program, or those that show one of the routes. */
export const ownPages = (...routes: string[]): WebContents[] =>
  webContents
    .getAllWebContents()
    .filter((page) => isRendererPage(page) && (routes.length === 0 || isOnRoute(addressOf(page), ...routes)))

/** The route behind the first "#", without its leading slash and its query. */
export function extractHashFromUrl(address: string): string {
  const start = address.indexOf('#')
  if (start < 0) return ''
  return address
    .slice(start + 1)
    .replace(/^\//, '')
    .split('?', 1)[0]!
}

/** The own page's route, or null for an outside page, whatever its address says after "#". */
export const ownRouteOf = (address: string): string | null =>
  isRendererAddress(address) ? extractHashFromUrl(address) : null

export const isMainFrame = ({ sender, senderFrame }: PageRequest): boolean =>
  senderFrame !== null && !sender.isDestroyed() && senderFrame === sender.mainFrame

/** The frame's own address is judged: the page may have moved on since it sent the request. */
export const isTrustedRendererSender = (request: PageRequest): boolean =>
  isMainFrame(request) && isRendererAddress(request.senderFrame!.url)

/** Arguments for the page process, from which the bridge scripts learn what an own page is. */
export const rendererUrlArguments = (): string[] => [
  `--ondrel-renderer-file-url=${pageProgramAddress}`,
  `--ondrel-configuration=${Buffer.from(JSON.stringify(configuration.pages)).toString('base64')}`,
  `--ondrel-platform=${platform.system}-${platform.arch}`,
  `--ondrel-missing=${missingTools.join()}`,
]

/** In-app addresses, understood only where the host itself moves a tab. */
const DEEP_LINK_ROUTE_ALIASES: Record<string, string> = {
  'ondrel://ondrel-chat': 'desk',
  'ondrel://ondrel-settings': 'settings',
  'ondrel://ondrel-history': 'history',
  'ondrel://ondrel-download-history': 'downloadHistory',
  'ondrel://ondrel-bookmarks': 'bookmarks',
  'ondrel://ondrel-agent': 'botcenter',
  'ondrel://ondrel-guide': 'guide',
}

export function resolveDeepLinkAlias(text: string): string | undefined {
  const alias = text.trim().toLowerCase()
  return Object.hasOwn(DEEP_LINK_ROUTE_ALIASES, alias) ? DEEP_LINK_ROUTE_ALIASES[alias] : undefined
}

/** "site.test:80" counts as well: its letters before the colon form a scheme. */
export const hasUrlScheme = (text: string): boolean => /^[a-z][a-z\d+.-]*:/i.test(text.trim())

/**
 * Whether a text that somebody asks to open means the desk. It says nothing about who shows a page: any local file of
 * that name passes.
 */
export function isDeskPageUrl(text: string): boolean {
  if (resolveDeepLinkAlias(text) === 'desk') return true
  if (!URL.canParse(text)) return false
  const url = new URL(text)
  const isIndexFile = url.protocol === 'file:' && url.pathname.endsWith('/index.html')
  const isLocalServer = /^https?:$/.test(url.protocol) && ['localhost', '127.0.0.1'].includes(url.hostname)
  return (isIndexFile || isLocalServer) && isOnRoute(text, 'desk')
}
