/*
 * Keeps the place, state, focus and order of windows and tells of changes by events; the drawing
 * happens elsewhere. Once a window exists, its changes of place and size end in setBounds, which
 * applies the limits, lays out the views and emits. Maximising and full screen go through grow and
 * shrink, which save the normal bounds and bring them back. One focus object is shared by all
 * windows, so at most one has the focus, and a window that hides, minimises or is destroyed passes
 * it on through leaveFocus.
 */
import type {
  BaseWindowConstructorOptions,
  IgnoreMouseEventsOptions,
  Rectangle,
  TitleBarOverlayOptions,
} from 'electron'
import { app } from '../app/app'
import { refuseCalls, shellEvent, ShellObject } from '../shellObject'
import { screen, workArea } from '../system/screen'
import { forget, orderedWindows, raise } from './order'
import { centred, limit, type SizeLimits } from './placement'
import { View } from './view'
import { defineWindowFlags } from './windowFlags'

type Options = Omit<BaseWindowConstructorOptions, 'parent'> & { parent?: BaseWindow }
/** How high a window that stays on top lies, the lowest first. */
const LEVELS = [
  'normal',
  'floating',
  'torn-off-menu',
  'modal-panel',
  'main-menu',
  'status',
  'pop-up-menu',
  'screen-saver',
] as const
/**
 * Derived from the list, so that a level cannot be named without having a rank.
 */
type Level = (typeof LEVELS)[number]
type State = 'normal' | 'minimized' | 'maximized' | 'full screen'

const TITLE_BAR_HEIGHT = 32
const DEFAULT_SIZE = { width: 800, height: 600 }

const focus: { window: BaseWindow | null } = { window: null }
/**
 * Counts up and is never set back, so the first window has id 1 and the id of a destroyed one is
 * not given out again.
 */
let lastId = 0

export class BaseWindow extends ShellObject {
  /**
   * A copy, so that a caller can destroy windows while going through it.
   */
  static getAllWindows = (): BaseWindow[] => [...app.windows] as BaseWindow[]
  static fromId = (id: number): BaseWindow | null =>
    BaseWindow.getAllWindows().find((window) => window.id === id) ?? null
  static getFocusedWindow = (): BaseWindow | null => focus.window

  readonly id = ++lastId
  readonly options: Options
  readonly contentView = new View()
  /** Zero for windows that draw all of themselves. */
  readonly titleBarHeight: number
  title: string
  /** Defined with the other flags of windowFlags.ts. */
  declare readonly resizable: boolean
  /**
   * Only declared: a real field could hide what defineWindowFlags puts on the prototype.
   */
  declare readonly fullScreenable: boolean
  ignoresMouse = false
  followsMouse = false
  titleBarOverlay: TitleBarOverlayOptions | undefined

  private bounds: Rectangle
  /** Where the window returns to from its largest size. */
  private normalBounds: Rectangle
  private readonly limits: SizeLimits
  private state: State = 'normal'
  /**
   * Has a meaning only while the window is minimised.
   */
  private stateBeforeMinimizing: State = 'normal'
  private visible: boolean
  everShown: boolean
  private destroyed = false
  private backgroundColor: string
  private alwaysOnTop: boolean
  private level: Level = 'floating'
  private parent: BaseWindow | null

  constructor(options: Options = {}) {
    super()
    this.options = options
    this.title = options.title ?? app.getName()
    this.titleBarHeight = options.frame === false || options.titleBarStyle !== undefined ? 0 : TITLE_BAR_HEIGHT
    this.parent = options.parent ?? null
    this.alwaysOnTop = options.alwaysOnTop ?? false
    this.backgroundColor = options.backgroundColor ?? '#FFFFFF'
    this.limits = {
      minimum: [options.minWidth ?? 0, options.minHeight ?? 0],
      maximum: [options.maxWidth ?? 0, options.maxHeight ?? 0],
    }
    // An empty object still means that there is an overlay; undefined means none, and
    // setTitleBarOverlay then throws.
    if (options.titleBarOverlay) this.titleBarOverlay = options.titleBarOverlay === true ? {} : options.titleBarOverlay
    const { width = DEFAULT_SIZE.width, height = DEFAULT_SIZE.height } = options
    const { x, y } = centred({ width, height })
    // Each coordinate stands alone: with only x given, y still comes from the centred place.
    this.bounds = limit({ x: options.x ?? x, y: options.y ?? y, width, height }, this.limits)
    // Both may share one object, since setBounds replaces bounds and does not change it.
    this.normalBounds = this.bounds
    this.contentView.host = { paints: () => this.paints() }
    app.windows.push(this)
    raise(this)
    this.visible = this.everShown = options.show !== false
    if (this.visible) queueMicrotask(() => this.announce())
  }

  /** Its events come when its maker has had time to listen. */
  private announce(): void {
    // The maker may have hidden or destroyed the window before the microtask ran.
    if (this.destroyed || !this.visible) return
    this.emit('show')
    this.focus()
  }

  /** A window that was never shown already draws, so that it can be complete when it appears. */
  private paints(): boolean {
    // True before the first showing, false once a shown window is hidden or minimised.
    return !this.everShown || this.isVisible()
  }

  /** The trees of views in it, the lowest first. */
  get pages(): View[] {
    // updatePages and layOut both go through this list, so an override reaches both.
    return [this.contentView]
  }

  private updatePages(): void {
    for (const view of this.pages) view.update()
  }

  protected layOut(): void {
    const { width, height } = this.getContentBounds()
    for (const view of this.pages) view.setBounds({ x: 0, y: 0, width, height })
  }

  // place and size
  getBounds = (): Rectangle => ({ ...this.bounds })
  /** Below the system's title bar. */
  getContentBounds = (): Rectangle => {
    const { x, y, width, height } = this.bounds
    // With a title bar of 32, a window at y 100 that is 600 high has its content at y 132, 568
    // high.
    return { x, y: y + this.titleBarHeight, width, height: height - this.titleBarHeight }
  }

  getNormalBounds = (): Rectangle => ({ ...(this.isEnlarged() ? this.normalBounds : this.bounds) })
  getSize = (): [number, number] => [this.bounds.width, this.bounds.height]
  getContentSize = (): [number, number] => {
    const { width, height } = this.getContentBounds()
    return [width, height]
  }

  getPosition = (): [number, number] => [this.bounds.x, this.bounds.y]
  getMinimumSize = (): [number, number] => this.limits.minimum
  getMaximumSize = (): [number, number] => this.limits.maximum

  setBounds(bounds: Partial<Rectangle>): void {
    const before = this.bounds
    // Parts that are not given stay as they were. The comparison below uses the limited result, so
    // a request that ends in the same bounds emits nothing.
    this.bounds = limit({ ...before, ...bounds }, this.limits)
    const { x, y, width, height } = this.bounds
    if (x !== before.x || y !== before.y) {
      this.emit('move')
      this.emit('moved')
    }
    if (width !== before.width || height !== before.height) {
      // Before the events, so that listeners find the views in their new size.
      this.layOut()
      this.emit('resize')
      this.emit('resized')
    }
  }

  /** An enlarged window gets them when it is restored. */
  setNormalBounds(bounds: Rectangle): void {
    // Only saved, without an event, until shrink applies them. Set directly, they would make a
    // maximised window small while its state still said otherwise.
    if (this.isEnlarged()) this.normalBounds = limit(bounds, this.limits)
    else this.setBounds(bounds)
  }

  setContentBounds = ({ x, y, width, height }: Rectangle): void =>
    this.setBounds({ x, y: y - this.titleBarHeight, width, height: height + this.titleBarHeight })
  setSize = (width: number, height: number): void => this.setBounds({ width, height })
  setContentSize = (width: number, height: number): void => this.setSize(width, height + this.titleBarHeight)
  setPosition = (x: number, y: number): void => this.setBounds({ x, y })
  center = (): void => this.setBounds(centred(this.bounds))

  /**
   * Counts from the next setBounds on; the present size is left alone. The same holds for the
   * maximum.
   */
  setMinimumSize(width: number, height: number): void {
    this.limits.minimum = [width, height]
  }

  setMaximumSize(width: number, height: number): void {
    this.limits.maximum = [width, height]
  }

  // visibility and focus
  isVisible = (): boolean => this.visible && this.state !== 'minimized'
  isDestroyed = (): boolean => this.destroyed
  isFocused = (): boolean => focus.window === this

  show(): void {
    this.showInactive()
    this.focus()
  }

  showInactive(): void {
    if (this.visible || this.destroyed) return
    this.visible = true
    this.everShown = true
    this.moveTop()
    // After the flags, because a view learns from them through paints whether it has to draw.
    this.updatePages()
    this.emit('show')
  }

  hide(): void {
    if (!this.visible) return
    this.visible = false
    this.updatePages()
    this.leaveFocus()
    this.emit('hide')
  }

  focus(): void {
    // A window that cannot take the focus is not raised here either.
    if (this.destroyed || !this.isVisible() || this.options.focusable === false) return
    this.moveTop()
    if (focus.window === this) return
    // The old window loses the focus first, so its blur events come before the focus events of the
    // new one.
    focus.window?.blur()
    focus.window = this
    this.emit('focus')
    app.emit('browser-window-focus', shellEvent(), this)
  }

  blur(): void {
    if (focus.window !== this) return
    focus.window = null
    this.emit('blur')
    app.emit('browser-window-blur', shellEvent(), this)
  }

  /** To the window that is seen below it, as desktops do. */
  private leaveFocus(): void {
    if (focus.window !== this) return
    this.blur()
    // A listener of the blur event may have focused another window already, and that choice
    // stands.
    if (focus.window) return
    // Searched from the end, so the highest window that is visible and takes the focus gets it. If
    // there is none, no window has it.
    orderedWindows()
      .findLast((window) => window !== this && window.isVisible() && window.options.focusable !== false)
      ?.focus()
  }

  moveTop(): void {
    raise(this)
  }

  // states
  isMinimized = (): boolean => this.state === 'minimized'
  isMaximized = (): boolean => this.state === 'maximized'
  isFullScreen = (): boolean => this.state === 'full screen'
  isNormal = (): boolean => this.state === 'normal'

  minimize(): void {
    if (this.state === 'minimized') return
    // A maximised or full-screen window keeps its bounds while minimised, and restore returns it
    // to that state.
    this.stateBeforeMinimizing = this.state
    this.state = 'minimized'
    this.updatePages()
    this.leaveFocus()
    this.emit('minimize')
  }

  restore(): void {
    // For a window that is not minimised this means leaving the maximised state, and nothing in
    // any other.
    if (this.state !== 'minimized') return this.unmaximize()
    this.state = this.stateBeforeMinimizing
    // The screen may have changed in the meantime, and fillScreen passes over minimised windows.
    this.fillScreen()
    this.updatePages()
    this.emit('restore')
    this.focus()
  }

  maximize(): void {
    if (this.state === 'maximized') return
    this.grow('maximized')
    this.emit('maximize')
    // Last, so that a hidden window appears in its large size at once.
    this.show()
  }

  unmaximize(): void {
    if (this.state !== 'maximized') return
    this.shrink()
    this.emit('unmaximize')
  }

  setFullScreen(fullScreen: boolean): void {
    if (fullScreen === this.isFullScreen() || !this.fullScreenable) return
    if (fullScreen) this.grow('full screen')
    else this.shrink()
    this.emit(fullScreen ? 'enter-full-screen' : 'leave-full-screen')
  }

  /** On Linux that is all there is to it. */
  setKiosk = (kiosk: boolean): void => this.setFullScreen(kiosk)
  isKiosk = (): boolean => this.isFullScreen()

  /** Also of a minimised window that will be large again. */
  private isEnlarged(): boolean {
    return (this.state === 'minimized' ? this.stateBeforeMinimizing : this.state) !== 'normal'
  }

  private grow(state: State): void {
    // Saved only on the way up from normal. A window of 800 by 600 that is maximised and then goes
    // to full screen still returns to 800 by 600, not to the size of the work area.
    if (!this.isEnlarged()) this.normalBounds = this.bounds
    this.state = state
    // Reads the state, which must therefore be set before.
    this.fillScreen()
  }

  /** Once more when the screen has changed. */
  fillScreen(): void {
    if (this.state === 'maximized') this.setBounds(workArea())
    if (this.state === 'full screen') this.setBounds(screen.getDisplayMatching(this.bounds).bounds)
  }

  private shrink(): void {
    // Set before the bounds, so that listeners of the resize find a normal window.
    this.state = 'normal'
    this.setBounds(this.normalBounds)
  }

  // looks and relations
  setTitle(title: string): void {
    this.title = title
  }

  getTitle = (): string => this.title

  setIgnoreMouseEvents(ignore: boolean, { forward = false }: IgnoreMouseEventsOptions = {}): void {
    this.ignoresMouse = ignore
    // Forwarding means something only while the mouse is ignored; without that it stays off.
    this.followsMouse = ignore && forward
  }

  setTitleBarOverlay(options: TitleBarOverlayOptions): void {
    if (!this.titleBarOverlay) throw new Error('Titlebar overlay is not enabled')
    // Options that are not given keep their earlier values.
    this.titleBarOverlay = { ...this.titleBarOverlay, ...options }
  }

  setBackgroundColor(colour: string): void {
    this.backgroundColor = colour
  }

  getBackgroundColor = (): string => this.backgroundColor

  setAlwaysOnTop(alwaysOnTop: boolean, level: Level = 'floating'): void {
    // Kept even when nothing else changes: a window already on top gets its new rank without an
    // event.
    this.level = level
    if (alwaysOnTop === this.alwaysOnTop) return
    this.alwaysOnTop = alwaysOnTop
    this.emit('always-on-top-changed', shellEvent(), alwaysOnTop)
  }

  isAlwaysOnTop = (): boolean => this.alwaysOnTop

  /** Windows lie above all with a lower rank; zero is that of ordinary ones. */
  get rank(): number {
    // On top, floating gives 1 and screen-saver 7. The level normal gives 0, so such a window
    // ranks with ordinary ones.
    return this.alwaysOnTop ? LEVELS.indexOf(this.level) : 0
  }

  setParentWindow(parent: BaseWindow | null): void {
    this.parent = parent
  }

  getParentWindow = (): BaseWindow | null => this.parent
  /**
   * Searched for each time, so there is no second list to keep in step with parent.
   */
  getChildWindows = (): BaseWindow[] => BaseWindow.getAllWindows().filter((window) => window.parent === this)
  getNativeWindowHandle = (): Buffer => Buffer.alloc(8)
  getMediaSourceId = (): string => `window:${this.id}:0`

  // the end
  close(): void {
    if (this.destroyed) return
    const event = shellEvent()
    this.emit('close', event)
    // Listeners run during emit, so their preventDefault is known here and keeps the window open.
    // destroy asks nobody.
    if (!event.defaultPrevented) this.leave()
  }

  protected leave(): void {
    this.destroy()
  }

  destroy(): void {
    if (this.destroyed) return
    // Collected into a list of its own, because destroying each child changes app.windows.
    const children = this.getChildWindows()
    this.destroyed = true // who closes it at the loss of focus finds it closed
    this.leaveFocus()
    app.windows.splice(app.windows.indexOf(this), 1)
    forget(this)
    // Destroyed and not closed, so a child gets no close event and cannot refuse.
    for (const child of children) child.destroy()
    this.contentView.host = null
    refuseCalls(this)
    this.emit('closed')
    // Last, when this window and its children have left app.windows.
    app.handleWindowClosed()
  }
}

// Runs once as the module loads, before any window can be made.
defineWindowFlags(BaseWindow.prototype)
