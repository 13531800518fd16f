/*
 * Checks how windows follow a screen that changes its size: each case makes a window on a large
 * screen, resizes the screen and compares the bounds. The expected heights leave 40 pixels of the
 * screen free, such as 860 of 900.
 */
import { beforeAll, expect, test } from 'vitest'
import { screen } from '../system/screen'
import { BaseWindow } from './baseWindow'
import { keepWindowsOnScreen } from './fitToScreen'

const LARGE = { width: 1920, height: 1080 }
/** With the browser's own bars above the page. */
const LAPTOP = { width: 1280, height: 595 }

beforeAll(keepWindowsOnScreen)

// In the middle, x 320 is half of the free 1920 - 1280 = 640, so it becomes half of 1440 - 1280 =
// 160, which is 80. Partly outside, the shares are held between 0 and 1, which gives x 0 and y 860
// - 300 = 560.
test.each([
  ['in the middle', { x: 320, y: 120, width: 1280, height: 800 }, { x: 80, y: 30, width: 1280, height: 800 }],
  ['in the corner', { x: 1720, y: 940, width: 200, height: 100 }, { x: 1240, y: 760, width: 200, height: 100 }],
  ['larger than the new screen', { x: 0, y: 0, width: 1800, height: 1000 }, { x: 0, y: 0, width: 1440, height: 860 }],
  ['partly outside', { x: -50, y: 1000, width: 400, height: 300 }, { x: 0, y: 560, width: 400, height: 300 }],
])('a window %s stays there', (_where, bounds, expected) => {
  screen.setSize(LARGE)
  const window = new BaseWindow(bounds)
  screen.setSize({ width: 1440, height: 900 })
  expect(window.getBounds()).toEqual(expected)
})

/**
 * Where a window of this size starts when no position is given: (1920 - 1280) / 2 = 320 and (1040
 * - 800) / 2 = 120.
 */
const middle = { x: 320, y: 120, width: 1280, height: 800 }

test.each<[string, (window: BaseWindow) => void, (window: BaseWindow) => void, Partial<typeof middle>]>([
  ['left alone', () => {}, () => {}, {}],
  ['maximised', (window) => window.maximize(), (window) => window.unmaximize(), {}],
  ['filling the screen', (window) => window.setFullScreen(true), (window) => window.setFullScreen(false), {}],
  ['minimised', (window) => window.minimize(), (window) => window.restore(), {}],
  ['moved', (window) => window.setPosition(30, 40), () => {}, {}],
  ['made narrower', (window) => window.setBounds({ x: 0, width: 1000 }), () => {}, { x: 0, width: 1000 }],
])('no window is larger than the screen, and %s it grows again with it', (_what, change, undo, expected) => {
  screen.setSize(LARGE)
  const window = new BaseWindow({ width: 1280, height: 800, minWidth: 800, minHeight: 700 })
  screen.setSize(LAPTOP)
  // Even minHeight 700 gives way to the 555 that the screen has room for.
  expect(window.getBounds()).toEqual({ x: 0, y: 0, width: 1280, height: 555 })
  change(window)
  screen.setSize({ width: 1366, height: 641 })
  screen.setSize(LAPTOP)
  screen.setSize(LARGE)
  undo(window)
  expect(window.getBounds()).toEqual({ ...middle, ...expected })
})
