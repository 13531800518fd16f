/**
 * What the tab browser knows of addresses: own pages and their routes, titles and icons. Pure tests over text; whether
 * a page may do something is never decided here but by `isRendererAddress` and the sender rules.
 */
import { isOnHost } from '../../shared/config/hosts'
import { configuration } from '../configuration'
import { extractHashFromUrl, ownRouteOf } from '../pages'

const { webHosts, serviceOrigin } = configuration.pages

/** The hash routes that count as the system's own pages, with everything below "desk/". */
export const INTERNAL_ROUTES = [
  'desk',
  'desk/read',
  'settings',
  'history',
  'downloadHistory',
  'bookmarks',
  'botcenter',
  'guide',
  'offline',
  'ban',
  'ai-chat-manager',
] as const
export const INTERNAL_DOMAINS: readonly string[] = webHosts
export const ONDREL_DESK_URLS = [
  `${serviceOrigin}/desk`,
  `https://${webHosts[1]}/desk`,
  `https://${webHosts[2]}/desk`,
  `http://${webHosts[3]}/desk`,
]

export const DESK_TITLE = 'BranticOndrel'
export const HASH_TITLE_MAP: ReadonlyMap<string, string> = new Map([
  ['desk', DESK_TITLE],
  ['desk/read', '文档阅读'],
  ['settings', 'Ondrel设置'],
  ['offline', '网络连接中断'],
  ['history', '历史记录'],
  ['downloadHistory', '下载记录'],
  ['bookmarks', '收藏夹'],
  ['botcenter', '智能体广场'],
  ['guide', '新手指引'],
  ['ban', '账号封禁'],
])
const DEFAULT_FAVICONS: ReadonlyMap<string, string> = new Map([
  ['settings', 'default-settings-icon'],
  ['history', 'default-history-icon'],
  ['downloadHistory', 'default-download-icon'],
  ['bookmarks', 'default-history-icon'],
  ['botcenter', 'default-botcenter-icon'],
  ['guide', 'default-guide-icon'],
  ['offline', 'default-error-icon'],
  ['ban', 'default-ban-icon'],
])

export const isInternalHashRoute = (route: string): boolean =>
  (INTERNAL_ROUTES as readonly string[]).includes(route) || route.startsWith('desk/')

export const isInternalDomain = (address: string): boolean => isOnHost(address, INTERNAL_DOMAINS)

export function isInternalPageUrl(address: string): boolean {
  if (!address || /^[Oo]ndrel:\/\//.test(address)) return true
  if ((address.includes('localhost') || address.startsWith('file://')) && address.includes('#/')) {
    return isInternalHashRoute(extractHashFromUrl(address))
  }
  return /^https?:\/\//.test(address) ? isInternalDomain(address) : true
}

/** Not anywhere in the text: other sites get such an address as a value when somebody shares it there. */
export const shouldSwitchToDesk = (address: string): boolean =>
  ONDREL_DESK_URLS.some((desk) => address.startsWith(desk))

/** Whether a remote desk address is shown by the local desk; some pages below it exist only on the service. */
export const isFoldableDeskUrl = (address: string): boolean =>
  shouldSwitchToDesk(address) &&
  !address.includes(`${serviceOrigin}/desktop-app-download`) &&
  !address.includes('/deskPdf-reader')

export const isRemoteReadingPage = (address: string): boolean => address.startsWith(`${serviceOrigin}/desk/read`)

/** The query for the local desk when it is to take the place of this address, else null. */
export const localDeskQuery = (address: string): string | null => (isFoldableDeskUrl(address) ? queryOf(address) : null)

export const getHashTitle = (route: string): string => HASH_TITLE_MAP.get(route) ?? ''
export const isKnownHashRoute = (route: string): boolean => HASH_TITLE_MAP.has(route)
export const getDefaultFaviconByHash = (route: string): string => DEFAULT_FAVICONS.get(route) ?? 'default-home-icon'

/** The text between the first "?" and a second one, without a hash. */
export const queryOf = (address: string): string => address.split('?', 2)[1]?.split('#', 1)[0] ?? ''

/** Whether a page lies over the desk and can be left. The suspension page can't: it is all that its user may see. */
export const isClosablePage = (address: string): boolean => !['desk', 'ban'].includes(ownRouteOf(address) ?? '')

/** Exactly the desk: neither a page below it nor an outside site with the same hash. */
export const isDeskAddress = (address: string): boolean => ownRouteOf(address) === 'desk'
