import { expect, test } from 'vitest'
import { screen } from '../system/screen'
import { BaseWindow } from './baseWindow'
import { fit, keepWindowsOnScreen } from './fitToScreen'

const before = { x: 0, y: 0, width: 1920, height: 1040 }

test.each([
  ['in the middle', { x: 320, y: 120, width: 1280, height: 800 }, { x: 80, y: 30, width: 1280, height: 800 }],
  ['in the corner', { x: 1720, y: 940, width: 200, height: 100 }, { x: 1240, y: 760, width: 200, height: 100 }],
  ['larger than the new screen', { x: 0, y: 0, width: 1800, height: 1000 }, { x: 0, y: 0, width: 1440, height: 860 }],
  ['partly outside', { x: -50, y: 1000, width: 400, height: 300 }, { x: 0, y: 560, width: 400, height: 300 }],
])('a window %s stays there', (_where, window, expected) =>
  expect(fit(window, before, { x: 0, y: 0, width: 1440, height: 860 })).toEqual(expected),
)

test('no window is larger than the screen, whatever its least size; it grows again with the screen', () => {
  keepWindowsOnScreen()
  const window = new BaseWindow({ width: 1280, height: 800, minWidth: 800, minHeight: 700 })
  const wanted = window.getBounds()
  screen.setSize({ width: 1280, height: 595 })
  const fitting = { x: 0, y: 0, width: 1280, height: 555 }
  expect(window.getBounds()).toEqual(fitting)

  screen.setSize({ width: 1366, height: 641 })
  window.maximize()
  screen.setSize({ width: 1280, height: 595 })
  expect(window.getBounds()).toEqual(fitting)
  window.unmaximize()
  expect(window.getBounds()).toEqual(fitting)

  screen.setSize({ width: 1920, height: 1080 })
  expect(window.getBounds()).toEqual(wanted)
})
