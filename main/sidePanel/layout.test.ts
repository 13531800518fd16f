/*
 * Checks the width limits, including that fractions survive and that text isn't converted, and the
 * split of the window.
 */
import { expect, test } from 'vitest'
import { clampWidth, layOut } from './layout'

test.each([
  [250, 300],
  [350.5, 350.5],
  [800, 500],
  [NaN, undefined],
  ['400', undefined],
])('a width of %j becomes %j', (width, expected) => expect(clampWidth(width)).toBe(expected))

// 1280 - 350 leaves 930 for the tab, and 800 - 64 leaves 736 in height.
test('tab and panel share the window below the title bar', () =>
  expect(layOut({ width: 1280, height: 800 }, 350)).toEqual({
    tab: { x: 0, y: 64, width: 930, height: 736 },
    panel: { x: 930, y: 64, width: 350, height: 736 },
  }))
