import { type BrowserWindow, type Event, type HandlerDetails, shell, type WindowOpenHandlerResponse } from 'electron'
import type { FeatureWindowKind } from '../../shared/channels/featureWindows'
import { configuration } from '../configuration'
import { isBlank, whoAsks } from '../network/askers'
import { takeOnce, takePressForWindow } from '../network/presses'
import { isTrustedDomain, mayBeAnybodys, validateBrowserTabUrl } from '../network/UrlSecurity'
import { addressOf } from '../pages'
import { closeWhenEnded } from '../windows/createWindow'
import { pagePreferences } from '../windows/pagePreferences'

type Site = Exclude<FeatureWindowKind, 'settings'>

/**
 * Where an address opens that a site in a window of its own asks for. These windows show no address: so nobody else's page
 * may stand in them.
 */
export function placeFor(kind: Site, address: string): 'window' | 'tab' | undefined {
  if (isBlank(address)) return 'window'
  if (!URL.canParse(address)) return undefined
  const { origin, protocol } = new URL(address)
  const isOwn = origin === new URL(configuration.featureWindows[kind]).origin && !mayBeAnybodys(address)
  if (protocol === 'blob:') return isOwn ? 'window' : undefined
  if (!/^https?:$/.test(protocol)) return undefined
  return isOwn || isTrustedDomain(address) ? 'window' : 'tab'
}

/** Links in the settings open in the system's browser. */
export function guardSettings({ webContents }: BrowserWindow): void {
  webContents.on('will-navigate', (event) => event.preventDefault())
  webContents.setWindowOpenHandler(({ url }) => {
    // the system tells the user itself
    if (validateBrowserTabUrl(url, false).isValid) shell.openExternal(url).catch(() => {})
    return { action: 'deny' }
  })
}

interface Tabs {
  /** After a press in the page. */
  openWindow: (opener: BrowserWindow, details: HandlerDetails) => WindowOpenHandlerResponse
  open: (address: string) => void
}

/** The site may open windows, which end with its own; a frame in it needs a press. Other sites become tabs. */
export function guardSite(window: BrowserWindow, kind: Site, tabs: Tabs): void {
  const popups = new Set<BrowserWindow>()
  window.on('closed', () => {
    for (const popup of popups) popup.destroy()
  })

  const guard = (opener: BrowserWindow): void => {
    const page = opener.webContents
    const follow = (event: Event<{ url: string; isMainFrame: boolean }>): void => {
      const place = event.isMainFrame ? placeFor(kind, event.url) : 'window'
      if (place !== 'window') event.preventDefault()
      if (place !== 'tab') return
      tabs.open(event.url)
      // nothing else will come into it
      if (!addressOf(page)) opener.close()
    }
    page.on('will-navigate', follow)
    page.on('will-redirect', follow)
    page.setWindowOpenHandler((details) => {
      const { isPageItself } = whoAsks(page)
      // what a frame writes into an empty window would pass for ours
      if (placeFor(kind, details.url) !== 'window' || (isBlank(details.url) && !isPageItself))
        return tabs.openWindow(opener, details)
      const take = isPageItself ? takeOnce : takePressForWindow
      if (!take(page, details.url)) return { action: 'deny' }
      const [width, height] = window.getSize()
      return {
        action: 'allow',
        overrideBrowserWindowOptions: {
          parent: opener,
          autoHideMenuBar: true,
          width,
          height,
          webPreferences: pagePreferences('tab'),
        },
      }
    })
    page.on('did-create-window', (popup) => {
      popups.add(popup)
      closeWhenEnded(popup)
      popup.on('closed', () => popups.delete(popup))
      guard(popup)
    })
  }
  guard(window)
}
