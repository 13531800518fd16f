/*
 * Checks that `cutToSight` keeps just the paragraphs that may show, at each anchor, and leaves a
 * fitting text alone.
 */
import { expect, test } from 'vitest'
import type { SlideText } from './readText'
import { cutToSight } from './sight'

/**
 * Each short line counts as 20 pixels high, so a room of 120 holds six. In the middle, (20000 -
 * 120) / 2 = 9940 are hidden above, which makes 497 the first.
 */
const textOf = (lines: string[], anchor: SlideText['anchor']) =>
  ({
    anchor,
    paragraphs: lines.map((text) => ({ runs: [{ text, size: 20 }], size: 20, lineHeight: 1 })),
  }) as unknown as SlideText
const numbers = Array.from({ length: 1000 }, (_, index) => `${index}`)
const seenIn = (text: SlideText) => text.paragraphs.map(({ runs }) => runs.map((run) => run.text).join(''))

test.each([
  ['start', '0', '5'],
  ['center', '497', '502'],
  ['end', '994', '999'],
] as const)('of a text much longer than the slide only what shows is left, from the %s', (anchor, first, last) => {
  const seen = seenIn(cutToSight(textOf(numbers, anchor), { width: 100, height: 120 }))
  expect([seen[0], seen.at(-1)]).toEqual([first, last])
})

test('a single paragraph is cut, too, and a text that fits stays as it is', () => {
  const [seen] = seenIn(cutToSight(textOf(['潮水'.repeat(9000)], 'start'), { width: 100, height: 120 }))
  expect(seen!.length).toBeGreaterThan(30)
  expect(seen!.length).toBeLessThan(300)
  // Six lines fill the 120 pixels exactly, and the very same object has to come back.
  const short = textOf(numbers.slice(0, 6), 'end')
  expect(cutToSight(short, { width: 100, height: 120 })).toBe(short)
})
