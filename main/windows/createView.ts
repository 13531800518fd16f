import { type BrowserWindow, type WebContents, WebContentsView, type WebPreferences } from 'electron'
import { getWindowColours } from '../appearance/colours'
import { registerStatisticsSurface, type StatisticsRole } from '../statistics'
import { loadAgainWhenEnded } from './endedProcess'
import { pagePreferences } from './pagePreferences'

interface ViewFacts {
  /** As for a window, see `createWindow`. */
  role: StatisticsRole | 'none'
  /** Whether the user sees the view within its window. */
  isVisible?: () => boolean
  /** One that the shell has made already, with `viewPreferences`. */
  page?: WebContents
}

/** A site that loads a page must not take the keyboard from what lies beside it: `activateTab` gives it. */
export const viewPreferences = (): WebPreferences => ({ ...pagePreferences('tab'), focusOnNavigation: false })

/** Makes any page that lies within the main window. It may show outside sites: the tab bridge judges each address. */
export function createView(window: BrowserWindow, { role, isVisible, page }: ViewFacts): WebContentsView {
  const view = new WebContentsView(page ? { webContents: page } : { webPreferences: viewPreferences() })
  view.setBackgroundColor(getWindowColours().background)
  if (role !== 'none') registerStatisticsSurface(view.webContents, role, window, isVisible)
  loadAgainWhenEnded(view.webContents)
  return view
}

/** A view whose page is gone names none any more, whatever its type says. */
export function pageOf(view: WebContentsView | undefined): WebContents | undefined {
  const page = view?.webContents as WebContents | undefined
  return page?.isDestroyed() ? undefined : page
}
