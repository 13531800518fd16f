/** Where a page must be to report, by the role of its window, and what it may call itself. */
import { configuration } from '../configuration'
import { ownRouteOf } from '../pages'

export type StatisticsRole =
  | 'main_chat'
  | 'assistant_panel'
  | 'quick_chat'
  | 'settings'
  | 'research'
  | 'job'
  | 'task_search'
  | 'downloads'

/**
 * Research and job have no own route here. The lookup then gives undefined, which no route equals,
 * so an own page never passes for either of them.
 */
const routes: Partial<Record<StatisticsRole, string>> = {
  main_chat: 'desk',
  assistant_panel: 'ai-chat-manager',
  quick_chat: 'quickclient',
  settings: 'settings',
  task_search: 'task-search',
  downloads: 'download-panel',
}

const pageKeys: Partial<Record<StatisticsRole, string[]>> = {
  main_chat: ['chat', 'work', 'capabilities', 'history', 'space'],
  settings: [
    'settings.general',
    'settings.profile',
    'settings.appearance',
    'settings.shortcut',
    'settings.myvoice',
    'settings.download',
    'settings.selection',
    'settings.privacy',
    'settings.about',
    'settings.individuation',
  ],
}

/**
 * A role without a list may use just its own name: quick_chat takes "desktop.quick_chat" and
 * nothing else, whereas main_chat takes "desktop.chat" but not "desktop.main_chat". A key that
 * isn't text equals none of them, so the type guard holds for unknown input.
 */
export const isAllowedPageKey = (role: StatisticsRole, key: unknown): key is string =>
  (pageKeys[role] ?? [role]).some((page) => key === `desktop.${page}`)

export function isExpectedPage(role: StatisticsRole, address: string): boolean {
  if (!URL.canParse(address)) return false
  const route = ownRouteOf(address)
  // An own address is decided here and never reaches the host checks below.
  if (route !== null) return route === routes[role] || (role === 'main_chat' && route.startsWith('desk/'))
  const url = new URL(address)
  if (url.protocol !== 'https:') return false
  if (role === 'research' || role === 'job') return configuration.featureHosts[role].includes(url.host)
  // The path must end after "/desk" or go on with a slash: "/desk" and "/desk/1" pass, "/desktop"
  // doesn't.
  return (
    role === 'main_chat' &&
    !url.username &&
    !url.password &&
    configuration.pages.webHosts.includes(url.host) &&
    /^\/desk(\/|$)/.test(url.pathname)
  )
}
