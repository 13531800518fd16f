/*
 * Drives an `AttachedPanel` with two fake windows and fake timers: tests raise the main window's
 * events, let time pass and then look at the panel's bounds or visibility. The screen and the
 * pointer are fakes, too, and `pointer` is changed in place during a test. The last cases check
 * `keepIn`, which moves a rectangle into a work area.
 */
import { EventEmitter } from 'node:events'
import type { BrowserWindow, Rectangle } from 'electron'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AttachedPanel } from './AttachedPanel'
import { keepIn } from './placement'

const pointer = vi.hoisted(() => ({ x: 0, y: 0 }))
const workArea = { x: 0, y: 0, width: 1920, height: 1040 }
vi.mock('electron', () => ({
  screen: { getDisplayMatching: () => ({ workArea }), getCursorScreenPoint: () => pointer },
}))

class FakeWindow extends EventEmitter {
  /**
   * Counts the calls and also stores the bounds, so that tests can check how often the panel was
   * placed as well as where.
   */
  setBounds = vi.fn((bounds: Rectangle) => void (this.bounds = bounds))
  visible = false
  constructor(private bounds: Rectangle) {
    super()
  }
  getBounds = () => this.bounds
  isDestroyed = () => false
  isFocused = () => false
  showInactive = () => void (this.visible = true)
  hide = () => {
    this.visible = false
    this.emit('hide')
  }
  /**
   * The new bounds are set before the event, since a listener may read them at once.
   */
  moveTo(x: number, y = this.bounds.y) {
    this.bounds = { ...this.bounds, x, y }
    this.emit('move')
  }
}

let main: FakeWindow
let window: FakeWindow
let panel: AttachedPanel

beforeEach(() => {
  vi.useFakeTimers()
  main = new FakeWindow({ x: 100, y: 50, width: 1200, height: 800 })
  window = new FakeWindow({ x: 0, y: 0, width: 390, height: 150 })
  // With the main window at 100, 50 the panel lies at x = 100 + 1200 - 390 - 65 = 845 and y = 50 +
  // 80 = 130. Each listed file adds 65 to a height of 130.
  panel = new AttachedPanel(main as unknown as BrowserWindow, {
    create: () => window as unknown as BrowserWindow,
    place: ({ x, y, width }, own) => ({ x: x + width - own.width - 65, y: y + 80 }),
    heightFor: (listed) => 130 + 65 * listed,
  })
})
afterEach(() => void vi.useRealTimers())

test('it follows many moves of the main window at once, and keeps its place when it grows', () => {
  panel.open()
  expect(window.getBounds()).toMatchObject({ x: 845, y: 130 })
  window.setBounds.mockClear()
  // The moves come 50 ms apart, and none of them places the panel by itself. Only 100 ms after the
  // last one does a single call follow, for x = 220: 220 + 1200 - 390 - 65 = 965.
  for (const x of [200, 210, 220]) {
    main.moveTo(x)
    vi.advanceTimersByTime(50)
  }
  expect(window.setBounds).not.toHaveBeenCalled()
  vi.advanceTimersByTime(50)
  expect(window.setBounds.mock.calls).toEqual([[{ x: 965, y: 130, width: 390, height: 150 }]])
  panel.fit(3)
  expect(window.getBounds()).toEqual({ x: 965, y: 130, width: 390, height: 325 })
})

test('it grows as far as the screen goes, and on when there is more room', () => {
  main.moveTo(100, 700)
  panel.open()
  // Ten files want 130 + 650 = 780, but from y = 780 the screen leaves only 1040 - 780 = 260. The
  // wanted height has to be remembered, because the next move makes room for all of it without
  // another `fit`.
  panel.fit(10)
  expect(window.getBounds()).toEqual({ x: 845, y: 780, width: 390, height: 260 })
  main.moveTo(100, 50)
  vi.advanceTimersByTime(100)
  expect(window.getBounds()).toEqual({ x: 845, y: 130, width: 390, height: 780 })
})

test('it goes with the main window and stays away when that comes back', () => {
  panel.appear()
  main.emit('minimize')
  main.emit('restore')
  vi.advanceTimersByTime(200)
  expect(window.visible).toBe(false)
})

test('it stays while the pointer is on it or somebody has clicked it, else it goes after 8 seconds', () => {
  // Within the panel, which covers 845 to 1235 across and 130 to 280 down.
  Object.assign(pointer, { x: 900, y: 200 })
  panel.appear()
  vi.advanceTimersByTime(20_000)
  expect(window.visible).toBe(true)
  Object.assign(pointer, { x: 0, y: 0 })
  vi.advanceTimersByTime(7_000)
  // This starts the 8 seconds anew: 14 seconds after the pointer left the panel is still there,
  // and it goes one second later.
  panel.appear() // another file has come
  vi.advanceTimersByTime(7_000)
  expect(window.visible).toBe(true)
  vi.advanceTimersByTime(1_000)
  expect(window.visible).toBe(false)

  panel.appear()
  // The fake's `isFocused` stays false, so the event alone must keep the panel open.
  window.emit('focus')
  vi.advanceTimersByTime(20_000)
  expect(window.visible).toBe(true)
})

test.each([
  ['on the screen', { x: 10, y: 20 }, { x: 10, y: 20 }],
  ['beyond the right lower corner', { x: 5000, y: 5000 }, { x: 1530, y: 890 }],
  ['on the left of the screen', { x: -50.4, y: 3.6 }, { x: 0, y: 4 }],
])('a place %s', (_where, wanted, place) =>
  expect(keepIn(workArea, { ...wanted, width: 390, height: 150 })).toEqual(place),
)
// The limit is the work area's own edge, not zero: -2000 becomes -1920.
test('a screen left of the first one has places below zero', () =>
  expect(keepIn({ ...workArea, x: -1920 }, { x: -2000, y: 0, width: 390, height: 150 })).toEqual({ x: -1920, y: 0 }))
