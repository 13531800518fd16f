import { type BrowserWindow, shell, type WebContents } from 'electron'
import type { FeatureWindowKind } from '../../shared/channels/featureWindows'
import { addressOf } from '../pages'
import { pagePreferences } from '../windows/pagePreferences'

/** Whether a feature window, or a window opened from it, may show the address. `origin` is that of its own site. */
export function isAllowedAddress(kind: FeatureWindowKind, address: string, origin: string): boolean {
  const isSite = kind !== 'settings'
  if (isSite && (address === '' || address === 'about:blank')) return true
  if (!URL.canParse(address)) return false
  const url = new URL(address)
  return /^https?:$/.test(url.protocol) || (isSite && url.protocol === 'blob:' && url.origin === origin)
}

const originOf = (page: WebContents): string => (URL.canParse(addressOf(page)) ? new URL(addressOf(page)).origin : '')

/** Links in the settings open in the system's browser; the sites may open windows, which end with theirs. */
export function guardFeatureWindow(window: BrowserWindow, kind: FeatureWindowKind): void {
  const popups = new Set<BrowserWindow>()
  window.on('closed', () => {
    for (const popup of popups) popup.destroy()
  })

  const guard = (opener: BrowserWindow, originNow: () => string): void => {
    const page = opener.webContents
    page.on('will-navigate', (event) => {
      if (kind === 'settings' || !isAllowedAddress(kind, event.url, originNow())) event.preventDefault()
    })
    page.setWindowOpenHandler(({ url }) => {
      if (!isAllowedAddress(kind, url, originNow())) return { action: 'deny' }
      if (kind === 'settings') {
        shell.openExternal(url).catch(() => {}) // the system tells the user itself
        return { action: 'deny' }
      }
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
      const origin = originNow()
      popups.add(popup)
      popup.on('closed', () => popups.delete(popup))
      guard(popup, () => origin)
    })
  }
  guard(window, () => originOf(window.webContents))
}
