import { BrowserWindow, type BrowserWindowConstructorOptions, nativeTheme } from 'electron'
import { getWindowColours } from '../appearance/colours'
import { isMac } from '../platform'
import { watchIdentity } from '../session/identity'
import { registerStatisticsSurface, type StatisticsRole } from '../statistics'
import { loadAgainWhenEnded } from './endedProcess'
import { type Bridge, pagePreferences } from './pagePreferences'
import { showOverFullScreen, type SmallWindow, smallWindowOptions } from './smallWindows'
import { whenReadyToShow } from './whenReadyToShow'

export interface WindowFacts {
  /** Shown before the name of the application; without one the host sets the whole title itself. */
  title?: string
  bridge: Bridge
  /** False only for the title bar, which shows nothing foreign: not even a picture of a site is decoded there. */
  sandbox?: boolean
  /**
   * Under this role the page reports its use and hears that somebody else has signed in, so that it lets go of the
   * former account's data. "none" is for pages that show nothing of an account.
   */
  role: StatisticsRole | 'none'
  /** Whether it closes when the user signs out or another one signs in. */
  endsWithSession: boolean
  /**
   * Nobody opens it again, so its page is loaded again when its process has ended. Every other window closes then, and is
   * made anew when it is next opened.
   */
  isPermanent?: boolean
  /** A transparent window has neither frame nor shadow: its page draws all that is seen. */
  colours: 'theme' | 'transparent'
  /** Without one it is a window among the others of the desktop. */
  small?: SmallWindow
  /** A small window that the user drags, or that fills the screen. */
  isMovable?: boolean
}

const looks: Record<WindowFacts['colours'], () => BrowserWindowConstructorOptions> = {
  theme: () => ({ backgroundColor: getWindowColours().background }),
  transparent: () => ({ transparent: true, frame: false, hasShadow: false }),
}

/** Makes any window of the application, hidden. `options` hold its place, its size and what else is its own. */
export function createWindow(facts: WindowFacts, options: BrowserWindowConstructorOptions): BrowserWindow {
  const { title, bridge, sandbox, role, endsWithSession, isPermanent, colours, small, isMovable } = facts
  const window = new BrowserWindow({
    show: false,
    autoHideMenuBar: true,
    ...looks[colours](),
    ...(small && smallWindowOptions(small, process.platform, isMovable)),
    ...(title && { title: `${title} · BranticOndrel` }),
    ...options,
    webPreferences: pagePreferences(bridge, sandbox),
  })
  // whoever wants some says so afterwards
  window.webContents.setWindowOpenHandler(() => ({ action: 'deny' }))
  if (title) window.on('page-title-updated', (event) => event.preventDefault())
  if (colours === 'theme') followTheme(window)
  if (small === 'panel' && isMac) showOverFullScreen(window)
  if (role !== 'none') registerStatisticsSurface(window.webContents, role, window)
  if (isPermanent) loadAgainWhenEnded(window.webContents)
  else closeWhenEnded(window)
  if (endsWithSession)
    window.once(
      'closed',
      watchIdentity(() => window.destroy()),
    )
  return window
}

/** A window without its page stays blank. */
export const closeWhenEnded = (window: BrowserWindow): void =>
  void window.webContents.on('render-process-gone', () => window.destroy())

function followTheme(window: BrowserWindow): void {
  const paint = (): void => {
    const { background, symbols } = getWindowColours()
    window.setBackgroundColor(background)
    if (isMac) return
    try {
      window.setTitleBarOverlay({ color: '#00000000', symbolColor: symbols })
    } catch {
      // a window without the system's buttons
    }
  }
  nativeTheme.on('updated', paint)
  window.once('closed', () => nativeTheme.off('updated', paint))
}

/** Shows a new window as soon as there is something to see. */
export const showWhenReady = (window: BrowserWindow): void => whenReadyToShow(window, () => bringToFront(window))

export function bringToFront(window: BrowserWindow): void {
  if (window.isDestroyed()) return
  if (window.isMinimized()) window.restore()
  window.show()
  window.focus()
}
