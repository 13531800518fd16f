/*
 * Checks on plain values which presses take a mark and how pulling and moving change its points.
 */
import { expect, test } from 'vitest'
import { gripsOf, hits, type Mark, moveMark, pullMark, type Tool } from './marks'

const mark = (tool: Tool, text?: string): Mark => ({
  id: 1,
  tool,
  colour: 'red',
  size: 2,
  text,
  points: text
    ? [{ x: 0, y: 0 }]
    : [
        { x: 0, y: 0 },
        { x: 100, y: 60 },
      ],
})

// Size 2 gives a reach of 7: a press 2 below the upper edge takes the rectangle, one in its middle
// is too far from every edge. The text is 32 wide, so 25 is on it and 60 is beyond 39. The mark's
// own tool is passed as the chosen one, which is why the mosaic is taken here.
test.each<[Tool, string | undefined, [number, number], boolean]>([
  ['rectangle', undefined, [50, 2], true],
  ['rectangle', undefined, [50, 30], false],
  ['ellipse', undefined, [50, 1], true],
  ['ellipse', undefined, [2, 2], false],
  ['arrow', undefined, [50, 30], true],
  ['arrow', undefined, [80, 10], false],
  ['mosaic', undefined, [50, 30], true],
  ['text', '标题', [25, 10], true],
  ['text', '标题', [60, 10], false],
])('a press on a mark takes it: %s %s at %j: %s', (tool, text, [x, y], expected) =>
  expect(hits(mark(tool, text), { x, y }, tool)).toBe(expected),
)

test('an arrow that begins on a mosaic leaves it where it is', () =>
  expect(hits(mark('mosaic'), { x: 50, y: 30 }, 'arrow')).toBe(false))

test('whichever corner is pulled, the opposite one stays', () => {
  const shape = mark('rectangle')
  gripsOf(shape).forEach((grip, index) => {
    // The opposite corner is the only one that differs in both coordinates.
    const opposite = gripsOf(shape).find(({ x, y }) => x !== grip.x && y !== grip.y)
    const pulled = gripsOf(pullMark(shape, index, { x: 40, y: 20 }))
    expect(pulled).toContainEqual(opposite)
    expect(pulled).toContainEqual({ x: 40, y: 20 })
  })
  expect(moveMark(shape, 5, -5).points[1]).toEqual({ x: 105, y: 55 })
})
