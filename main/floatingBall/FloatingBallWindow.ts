/*
 * Keeps one transparent window for the ball, lets the user drag it and glides it to an edge. The
 * window starts by ignoring the mouse; the pointer watch compares the cursor with the window's
 * bounds, and its reports turn the mouse on over the ball or its menu and off elsewhere. A drag
 * runs through startDrag(), moveDrag() for the movements and endDrag(), which snaps the window.
 * The window is created at the first show() and appears once its page is ready.
 */
import { setTimeout as wait } from 'node:timers/promises'
import { type BrowserWindow, type Point, type Rectangle, screen, type WebContents } from 'electron'
import type { FloatingBallDisplayInfo, FloatingBallRequests, NearTopInfo } from '../../shared/channels/floatingBall'
import { safeSendToWebContents } from '../messages'
import { createWindow } from '../windows/createWindow'
import { loadRoute } from '../windows/loadRoute'
import { whenReadyToShow } from '../windows/whenReadyToShow'
import {
  computeSnapTarget,
  displayAt,
  type Displays,
  easeOutQuart,
  FLOATING_BALL_LAYOUT,
  isAtEdge,
  isInBall,
  isInMenu,
  nearTopOf,
} from './ballRules'
import { PointerWatch } from './PointerWatch'

const HEIGHT_OVER_CORNER = 200
/** In milliseconds. */
const GLIDE = 200
const GLIDE_STEP = 16

type SnapResult = ReturnType<FloatingBallRequests['floating-ball:snap']>

const getDisplays = (): Displays<Electron.Display> => ({
  all: screen.getAllDisplays(),
  primary: screen.getPrimaryDisplay(),
})

/** The ball's window is larger than the ball: whatever isn't drawn lets clicks pass. */
export class FloatingBallWindow {
  private window: BrowserWindow | undefined
  /** It may be switched off before its page is ready. */
  private isWanted = false
  /**
   * Mirrors the state of the window, so that ignoreMouse() can skip calls that change nothing.
   */
  private ignoresMouse = true
  /** Where in the window the user holds the ball. */
  private drag: Point | undefined
  /**
   * Number of the latest glide. Raising it ends the glide that runs, as that one then finds a
   * number other than its own.
   */
  private glide = 0
  private readonly watch = new PointerWatch({
    isInBall: (cursor) => isInBall(cursor, this.bounds),
    isInMenu: (cursor) => isInMenu(cursor, this.bounds, this.display.bounds.y),
    onChange: (place) => {
      if (this.drag) return // a fast pointer may be ahead of the ball
      this.ignoreMouse(place === 'away')
      this.tellPlace(place)
    },
  })

  getPage(): WebContents | undefined {
    return this.window?.webContents
  }

  show(): void {
    this.isWanted = true
    // create() comes back to this method when the page is ready, if the ball is still wanted.
    if (!this.window) return this.create()
    this.window.showInactive()
    this.watch.start()
  }

  /** It rests while nobody sees it. */
  hide(): void {
    this.isWanted = false
    this.watch.stop()
    this.drag = undefined
    if (!this.window) return
    // The watch is stopped by now, so the page and the mouse are set to 'away' by hand.
    this.tellPlace('away')
    this.ignoreMouse(true)
    this.window.hide()
  }

  dispose(): void {
    this.watch.stop()
    this.window?.destroy()
  }

  ignoreMouse(ignored: boolean): void {
    if (!this.window || ignored === this.ignoresMouse) return
    // forwarding would make every movement of the mouse, in any program of Windows, wait for this process
    this.window.setIgnoreMouseEvents(ignored)
    this.ignoresMouse = ignored
  }

  moveTo({ x, y }: Point): void {
    const { width, height } = FLOATING_BALL_LAYOUT
    // Bounds are whole numbers, while a glide gives fractions: 100.6 becomes 101. The size is set
    // again with every move, so that a change of it on the way doesn't last.
    this.window?.setBounds({ x: Math.round(x), y: Math.round(y), width, height })
  }

  startDrag(hold: Point): void {
    this.glide++
    this.drag = hold
  }

  moveDrag(): 'drag-moved' | 'drag-not-active' {
    if (!this.window || !this.drag) return 'drag-not-active'
    const cursor = screen.getCursorScreenPoint()
    // With the ball held at 30, 20 in the window and the cursor at 500, 300 on the screen, the
    // window goes to 470, 280.
    this.moveTo({ x: cursor.x - this.drag.x, y: cursor.y - this.drag.y })
    return 'drag-moved'
  }

  async endDrag(): Promise<void> {
    if (!this.drag) return
    // Takes up the last place of the cursor. It must come before the drag is cleared, as
    // moveDrag() does nothing without one.
    this.moveDrag()
    this.drag = undefined // it may be taken up again while it glides
    await this.snap('auto')
    this.watch.repeat()
  }

  repeatPlace(): void {
    this.watch.repeat()
  }

  async snap(direction: 'left' | 'right' | 'auto'): Promise<SnapResult> {
    if (!this.window) return 'window-not-found'
    const start = this.bounds
    const target = computeSnapTarget(start, direction, getDisplays())
    if (isAtEdge(start, target)) return 'already-at-edge'
    const glide = ++this.glide
    const begin = Date.now()
    for (let time = 0; time < 1;) {
      // Progress follows the clock and not the count of steps: after 50 ms it is 0.25, and a late
      // step at 230 ms is capped at 1. A busy process thus makes fewer steps.
      time = Math.min((Date.now() - begin) / GLIDE, 1)
      // Only x is eased; y takes its target at the first step.
      this.moveTo({ x: start.x + (target.x - start.x) * easeOutQuart(time), y: target.y })
      if (time < 1) await wait(GLIDE_STEP)
      // During the wait a drag or another snap may have begun; without this check both would move
      // the window.
      if (glide !== this.glide) break // taken up again
    }
    return 'snapped-to-edge'
  }

  isMouseInside(): boolean {
    return this.window !== undefined && isInBall(screen.getCursorScreenPoint(), this.bounds)
  }

  getNearTop(): NearTopInfo {
    if (!this.window) return { isNearTop: false, windowY: 0, displayTop: 0, distanceFromTop: 0 }
    return nearTopOf(this.bounds, this.display.bounds.y)
  }

  getPosition(): Point {
    const { x, y } = this.bounds
    return { x, y }
  }

  getDisplayInfo(): FloatingBallDisplayInfo {
    const { all, primary } = getDisplays()
    const { bounds, scaleFactor } = this.display
    return {
      allDisplays: all.map((one) => ({
        id: one.id,
        bounds: one.bounds,
        workArea: one.workArea,
        scaleFactor: one.scaleFactor,
        size: one.size,
        workAreaSize: one.workAreaSize,
        isPrimary: one.id === primary.id,
      })),
      currentDisplay: { bounds, scaleFactor },
      windowBounds: this.window && this.bounds,
    }
  }

  private get bounds(): Rectangle {
    // Without a window a rectangle at the origin serves, so that a display can still be looked up.
    return this.window?.getBounds() ?? { x: 0, y: 0, ...FLOATING_BALL_LAYOUT }
  }

  private get display(): Electron.Display {
    return displayAt(this.bounds, getDisplays())
  }

  private tellPlace(place: 'ball' | 'menu' | 'away'): void {
    if (this.window) safeSendToWebContents(this.window.webContents, 'floating-ball:pointer', place)
  }

  private create(): void {
    const { width, height } = FLOATING_BALL_LAYOUT
    const { workAreaSize } = screen.getPrimaryDisplay()
    const window = createWindow(
      {
        bridge: 'index',
        role: 'none',
        endsWithSession: false,
        isPermanent: true,
        colours: 'transparent',
        small: 'tool',
      },
      {
        width,
        height,
        x: workAreaSize.width - width,
        y: workAreaSize.height - height - HEIGHT_OVER_CORNER,
        alwaysOnTop: true,
        resizable: false,
        minimizable: false,
        maximizable: false,
        closable: false,
        focusable: false,
        acceptFirstMouse: true, // macOS keeps the click to itself otherwise
        enableLargerThanScreen: true,
      },
    )
    this.window = window
    this.ignoresMouse = true
    // Called directly, since ignoreMouse() would see no change and return, while a new window
    // takes the mouse until told otherwise.
    window.setIgnoreMouseEvents(true)
    window.on('closed', () => {
      this.watch.stop()
      // A later show() then finds no window and creates a new one.
      this.window = undefined
    })
    whenReadyToShow(window, () => this.isWanted && this.show())
    void loadRoute(window.webContents, 'floating-ball')
  }
}
