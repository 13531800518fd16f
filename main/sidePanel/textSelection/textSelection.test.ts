/*
 * Checks where the button goes beside a selection and at which addresses it is offered.
 */
import { expect, test, vi } from 'vitest'
import { placePill } from './selectionAssist'
import { hasSelectionAssist } from './textSelection'

// Vitest moves these mocks above the imports, so they are in place when `textSelection` loads.
vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../../log/logger')

const line = { left: 300, right: 500, top: 200, bottom: 220 }

// The middle is 400, so a button 60 wide starts at 370, and 220 + 8 gives 228. With the bottom at
// 570, 578 + 36 + 8 exceeds 600, so it goes to 550 - 36 - 8 = 506.
test.each([
  ['below the middle', line, { left: 370, top: 228 }],
  ['above, without room below', { ...line, top: 550, bottom: 570 }, { left: 370, top: 506 }],
  ['inside, beside a page full of text', { ...line, top: 0, bottom: 600 }, { left: 370, top: 8 }],
  ['inside at the left edge', { ...line, left: 0, right: 20 }, { left: 8, top: 228 }],
  ['inside at the right edge', { ...line, left: 980, right: 1000 }, { left: 932, top: 228 }],
])('the button lies %s', (_where, selection, place) =>
  expect(placePill(selection, { width: 1000, height: 600 })).toEqual(place),
)

test.each([
  ['https://site.test/a', true],
  ['http://site.test/a#part', true],
  ['http://127.0.0.1:81/', false],
  ['https://site.test/#/desk', false],
  ['file:///app/index.html', false],
  ['', false],
])('the button is offered at %s: %s', (address, expected) => expect(hasSelectionAssist(address)).toBe(expected))
