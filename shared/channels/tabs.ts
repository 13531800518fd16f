export interface TabRecord {
  id: number
  url: string
  title: string
  active: boolean
  favicon: string
  /** It lies over the desk, and the title bar offers to close it. */
  closable: boolean
  /** It is the web page that was seen last, and the desk is in front now. */
  waiting: boolean
}
export interface CreateTabResult {
  id: number
  tabs: TabRecord[]
}
export interface TabResult {
  success: boolean
  error?: string
}
export interface NavigationState {
  id: number
  canGoBack: boolean
  canGoForward: boolean
}
export interface Bookmark {
  id: string
  title: string
  url: string
  /** Milliseconds since the epoch. */
  createdAt: number
  favicon: string
}

export interface TabRequests {
  'tab:create': (url: string | null) => CreateTabResult
  /** `message` is a message name, optionally followed by "?" and a query. */
  'tab:create-route': (route: string | null, message: string | null) => CreateTabResult
  'tab:activate': (tabId: number) => TabResult
  'tab:close': (tabId: number) => TabResult & { tabs: TabRecord[] }
  'tab:close-active': () => TabResult & { tabs: TabRecord[] }
  /** Closes the page that lies over the desk; the desk itself stays. */
  'tab:close-page': () => TabResult
  'tab:list': () => TabRecord[]
  'tab:current': () => { url: string | null; title: string | null }
  /** The id of the tab that shows the calling page. */
  'tab:own-id': () => number | null
  'tab:open-conversation-link': (link: string) => void
  'tab:back': (tabId: number) => TabResult
  'tab:forward': (tabId: number) => TabResult
  'tab:refresh': (tabId: number) => TabResult
  'tab:navigation-state': (tabId: number) => Omit<NavigationState, 'id'>
  'tab:push-navigation-state': (tabId: number) => TabResult
  'tab:content': (tabId: number) => TabResult & { content?: string }
  'tab:open-external': (url: string) => TabResult
  'bookmark:list': () => Bookmark[]
  'bookmark:add': (title: string, url: string) => Bookmark
  'bookmark:remove': (id: string) => TabResult
  'bookmark:edit': (id: string, title: string, url: string) => TabResult
}
export interface TabNotices {
  /** Names the tab of the calling page; an empty title gives the name of its route. */
  'tab:set-title': (title: string) => void
  /** The user wants to see the calling page: its tab and the window come forward. */
  'tab:bring-forward': () => void
  /** A file other than sound or video has been uploaded; passed on to the title bar. */
  'upload:finished': () => void
}
export interface TabPushes {
  'tab:list-changed': (tabs: TabRecord[]) => void
  'tab:active-changed': (tabId: number) => void
  'tab:address': (address: string) => void
  'tab:url-updated': (update: { id: number; url: string }) => void
  'tab:navigation-state-changed': (state: NavigationState) => void
  /** Pages in frames of this one didn't answer any more and were ended. */
  'tab:frames-ended': () => void
  'tab:home-activated': () => void
  'tab:history-activated': () => void
  'upload:finished': () => void
}
