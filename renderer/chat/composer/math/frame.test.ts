/*
 * Checks where a frame can be grabbed, how drags are limited by the photo and the smallest size,
 * and when a photo is scaled down.
 */
import { expect, test } from 'vitest'
import { dragFrame, type Grip, gripAt, ratioOf } from './frame'

const frame = { x: 100, y: 100, dx: 200, dy: 100 }
const photo = { width: 400, height: 300 }

// The last point is only 5 above the top side, but 50 away from both the corner and the middle,
// and outside the frame.
test.each<[string, { x: number; y: number }, Grip | undefined]>([
  ['a corner', { x: 107, y: 93 }, ['top', 'left']],
  ['the middle of a side', { x: 200, y: 205 }, ['bottom']],
  ['the inside', { x: 150, y: 150 }, 'move'],
  ['a side apart from its middle', { x: 150, y: 95 }, undefined],
])('%s is held', (_where, point, grip) => expect(gripAt(frame, point)).toEqual(grip))

// In the second row the left side stops at 100 + 200 - 10 = 290, leaving a width of 10.
test.each<[string, Grip, number, number, number[]]>([
  ['moving stops at the edge', 'move', 500, -500, [200, 0, 200, 100]],
  ['a corner stops before the opposite one', ['top', 'left'], 900, 900, [290, 190, 10, 10]],
  ['a corner stops at the edge', ['bottom', 'right'], 900, 900, [100, 100, 300, 200]],
])('%s', (_what, grip, byX, byY, [x, y, dx, dy]) =>
  expect(dragFrame(frame, grip, byX, byY, photo)).toEqual({ x, y, dx, dy }),
)

test('only large photos are shown smaller', () => {
  expect(ratioOf({ width: 1600, height: 1200 })).toBe(0.5)
  expect(ratioOf({ width: 600, height: 400 })).toBe(1)
})
