/*
 * Checks the ball's geometry, the pointer's places and the snapping with plain numbers, without a
 * window or screen.
 */
import { expect, test } from 'vitest'
import { computeSnapTarget, isInBall, isInMenu, nextPlace } from './ballRules'

const ball = { x: 1000, y: 500 } // its middle is at 1030, 624

// The ball's radius is 20: x 1050 is exactly 20 from the middle and still counts, while (1047,
// 641) is about 24 away.
test.each([
  ['the middle', 1030, 624, true],
  ['its edge', 1050, 624, true],
  ['the corner beside the circle', 1047, 641, false],
])('%s of the ball', (_where, x, y, expected) => expect(isInBall({ x, y }, ball)).toBe(expected))

// The area is 124 high: 500 to 624 normally, but 624 to 748 when the window is less than 170 below
// its display's top, as with 500 - 400.
test.each([
  ['above, on the way there', 1030, 600, 0, true],
  ['above, below it', 1030, 700, 0, false],
  ['below, near the top of its display', 1030, 700, 400, true],
])('the menu %s', (_where, x, y, displayTop, expected) => expect(isInMenu({ x, y }, ball, displayTop)).toBe(expected))

test('the menu is there only for who comes from the ball, until both are left', () => {
  const way = [
    [false, true],
    [true, false],
    [false, true],
    [false, false],
    [false, true],
  ] as const
  let place = nextPlace('away', false, false)
  expect(way.map(([inBall, inMenu]) => (place = nextPlace(place, inBall, inMenu)))).toEqual([
    'away',
    'ball',
    'menu',
    'away',
    'away',
  ])
})

const left = { bounds: { x: -2560, y: -200, width: 2560, height: 1440 } }
const primary = { bounds: { x: 0, y: 0, width: 1920, height: 1080 } }
// In the third case the middle, at y 1124, is on no display and beyond neither end, so the primary
// one is taken and y becomes 1080 - 248 = 832.
test.each([
  ['left half of the left display', { x: -2000, y: 100 }, { x: -2560, y: 100 }],
  ['right half of the left display', { x: -800, y: -300 }, { x: -60, y: -200 }],
  ['lower end of the first display', { x: 200, y: 1000 }, { x: 0, y: 832 }],
  ['beyond all displays', { x: 5000, y: 300 }, { x: 1860, y: 300 }],
])('let go in the %s', (_where, window, target) =>
  expect(computeSnapTarget({ ...window, width: 60, height: 248 }, 'auto', { all: [primary, left], primary })).toEqual(
    target,
  ),
)
