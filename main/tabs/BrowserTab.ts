import type { WebContents, WebContentsView } from 'electron'
import { isRendererAddress } from '../pages'
import { isDeskAddress, isInternalDomain } from './routes'

/** A tab with all that the host knows of it; it goes when the tab is closed. */
export interface BrowserTab {
  /** Creation time in milliseconds, made unique. */
  id: number
  view: WebContentsView
  /** The view's page. Once that is gone the view names none any more, whatever its type says. */
  page: WebContents
  /** What it shows, or is to show first. */
  url: string
  /** Where the host is moving it. The old page stays until then, and may refuse to go. */
  move?: { address: string }
  title: string
  /** An icon's address, a key such as "default-home-icon", or empty while unknown. */
  favicon: string
  /** Why the tab's page couldn't be loaded; gone with the next page. "form": it was to be the answer to one. */
  failure?: 'site' | 'connection' | 'form'
  /** What the user is to be told when he next sees the tab. */
  tellWhenSeen?: () => void
  /** When it last came forward, in milliseconds since the start. */
  seenAt?: number
  /** When a key was last pressed in its page, on the same clock. */
  keyAt?: number
  /** The tab that was active when this one was created. */
  parentId?: number
  desk: TabDesk
  history: TabNavigationHistory
  /** The last route that its page asked for, and when. */
  routeRequest?: { route: string; timestamp: number }
  /** The route from which its conversation was opened; "desk" when that was an outside site. */
  agentChatOrigin?: string
  lastInternalRoute?: string
}

export type DeskMessage = (desk: WebContents) => void

/** What a tab's desk page is to open as soon as it listens. */
export interface TabDesk {
  /** Only the newest counts. */
  pending?: {
    send: DeskMessage
    /** Stays when the tab shows another page first. */
    survivesNavigation: boolean
  }
  /** What is to happen besides, in this order. */
  waiters: DeskMessage[]
  /** The desk page has announced that it listens, and has stayed since. */
  isReady: boolean
}

export interface TabNavigationHistory {
  /** The last outside page that the tab has shown. */
  lastExternalUrl?: string
  /** The host itself moved the tab since it last showed an outside page. */
  isProgrammaticNavigation?: boolean
}

export type NewTab = Pick<BrowserTab, 'id' | 'view' | 'url' | 'title' | 'parentId'>

export const createTabRecord = (known: NewTab): BrowserTab => ({
  ...known,
  page: known.view.webContents,
  favicon: '',
  desk: { waiters: [], isReady: false },
  history: {},
})

/** It shows the desk, or is on the way there. */
export const isDesk = ({ url, move }: BrowserTab): boolean => isDeskAddress(move?.address ?? url)

/** It shows who is signed in: a page of ours, or one of the service's own web pages. */
export const isOwnTab = ({ url }: BrowserTab): boolean => isRendererAddress(url) || isInternalDomain(url)
