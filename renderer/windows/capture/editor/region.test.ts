/*
 * Checks the arithmetic of regions: drawing, pulling, conversion to pixels and the place of the
 * toolbar.
 */
import { expect, test } from 'vitest'
import { type Edge, pixelsOf, placeToolbar, pullRegion, type Region, spanRegion } from './region'

const screen = { width: 1000, height: 600 }
const region = { x: 100, y: 100, width: 200, height: 50 }
const of = (...[x, y, width, height]: number[]) => ({ x, y, width, height })

test('a region is drawn from any corner and ends with the screen', () => {
  // Corners are rounded before the size is taken: 100.4 and 99.6 both become 100.
  expect(spanRegion({ x: 300, y: 150 }, { x: 100.4, y: 99.6 }, screen)).toEqual(region)
  expect(spanRegion({ x: 900, y: 500 }, { x: 1200, y: -20 }, screen)).toEqual(of(900, 0, 100, 500))
})

// Pulled past the opposite edge, the region turns over: the left edge goes to 400, beyond the
// right one at 300, and the result spans 300 to 400.
test.each<[Edge, [number, number], Region]>([
  ['e', [350, 500], of(100, 100, 250, 50) as Region],
  ['nw', [50, 80], of(50, 80, 250, 70) as Region],
  ['w', [400, 0], of(300, 100, 100, 50) as Region],
  ['s', [0, 60], of(100, 60, 200, 40) as Region],
])('its edge %s is pulled to %j', (edge, [x, y], expected) =>
  expect(pullRegion(region, edge, { x, y }, screen)).toEqual(expected),
)

// Edges are rounded, not widths: 33 × 1.25 = 41.25 gives 41 as the end of one and the start of the
// other.
test('neighbouring regions share no pixel of a screen with an uneven scale', () => {
  const [left, right] = [of(0, 0, 33, 10), of(33, 0, 33, 10)].map((part) => pixelsOf(part as Region, 1.25))
  expect(left!.x + left!.width).toBe(right!.x)
})

// Usually x is 100 + 200 - 120 = 180 and y is 100 + 50 + 10 = 160. At the bottom 610 exceeds 560,
// so y becomes 600 - 40 - 10 = 550. A bar wider than the screen keeps its right end visible and
// sticks out on the left.
test.each([
  ['under the region', region, 120, { x: 180, y: 160 }],
  ['at the right edge of the screen', of(800, 100, 200, 50), 120, { x: 880, y: 160 }],
  ['in a region that touches the bottom', of(100, 100, 200, 500), 120, { x: 180, y: 550 }],
  ['wider than what is left of it', of(0, 100, 50, 50), 120, { x: 0, y: 160 }],
  ['wider than the screen', region, 1100, { x: -100, y: 160 }],
])('the toolbar lies %s', (_where, selected, width, expected) =>
  expect(placeToolbar(selected as Region, { width, height: 40 }, screen)).toEqual(expected),
)
