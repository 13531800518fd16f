import { type BrowserWindow, type Point, type Rectangle, screen } from 'electron'
import { isDeepStrictEqual } from 'node:util'
import { keepIn } from './placement'
import { whenPointerLeaves } from './whenPointerLeaves'

/** Many moves of the main window make one of the panel. */
const FOLLOW_DELAY = 100

interface PanelRules {
  /** Makes the window, hidden. */
  create: () => BrowserWindow
  /** Where it belongs; the edges of the screen come before that. */
  place: (main: Rectangle, panel: Rectangle) => Point
  /** For so many listed things. */
  heightFor?: (listed: number) => number
}

/**
 * A small window that belongs to the main window: it moves and hides with that, and doesn't come back with it. It is made
 * at its first use, and again after somebody has closed it.
 */
export class AttachedPanel {
  private panel: BrowserWindow | undefined
  private stopWatching: (() => void) | undefined
  private following: NodeJS.Timeout | undefined
  /** The main window's, when the panel was placed last. */
  private lastMainBounds: Rectangle | undefined
  /** How many things it lists, once it has been told. */
  private listed: number | undefined

  constructor(
    private readonly mainWindow: BrowserWindow,
    private readonly rules: PanelRules,
  ) {
    for (const event of ['move', 'resize', 'show', 'restore'] as const) mainWindow.on(event as 'move', this.follow)
    for (const event of ['hide', 'minimize'] as const) mainWindow.on(event as 'hide', this.hide)
  }

  /** Undefined while there is none. */
  get window(): BrowserWindow | undefined {
    return this.panel
  }

  open(): BrowserWindow {
    if (!this.panel) {
      this.panel = this.rules.create()
      // the user turns to it: from now on it goes when they turn to something else
      this.panel.on('focus', () => this.stopWatching?.())
      this.panel.on('hide', () => this.stopWatching?.())
      this.panel.on('closed', () => {
        this.stopWatching?.()
        this.panel = undefined
        this.lastMainBounds = undefined
      })
    }
    this.place()
    return this.panel
  }

  /** By itself, so it doesn't take the keyboard. While nobody clicks it, it goes soon after the pointer has left it. */
  appear(): void {
    const panel = this.open()
    panel.showInactive()
    this.stopWatching?.()
    if (!panel.isFocused()) this.stopWatching = whenPointerLeaves(panel, this.hide)
  }

  readonly hide = (): void => this.panel?.hide()

  /** It grows and shrinks downwards, as far as the screen goes, and stays where it is. */
  fit(listed: number): void {
    this.listed = listed
    const wanted = this.rules.heightFor?.(listed)
    if (!this.panel || !wanted) return
    const bounds = this.panel.getBounds()
    const { workArea } = screen.getDisplayMatching(bounds)
    const height = Math.min(wanted, workArea.y + workArea.height - bounds.y)
    if (height !== bounds.height) this.panel.setBounds({ ...bounds, height })
  }

  dispose(): void {
    clearTimeout(this.following)
    this.panel?.destroy()
  }

  private readonly follow = (): void => {
    clearTimeout(this.following)
    this.following = setTimeout(() => this.place(), FOLLOW_DELAY)
  }

  private place(): void {
    if (!this.panel || this.mainWindow.isDestroyed()) return
    const main = this.mainWindow.getBounds()
    if (main.width <= 0 || main.height <= 0 || isDeepStrictEqual(main, this.lastMainBounds)) return
    this.lastMainBounds = main
    const panel = this.panel.getBounds()
    const { workArea } = screen.getDisplayMatching(main)
    this.panel.setBounds({ ...panel, ...keepIn(workArea, { ...panel, ...this.rules.place(main, panel) }) })
    // there may be more room below it now
    if (this.listed !== undefined) this.fit(this.listed)
  }
}
