import { expect, test, vi } from 'vitest'
import { placePill } from './selectionAssist'
import { hasSelectionAssist } from './textSelection'

vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../../log/logger')

const line = { left: 300, right: 500, top: 200, bottom: 220 }

test.each([
  ['above the middle', line, { left: 370, top: 156 }],
  ['below, without room above', { ...line, top: 51, bottom: 71 }, { left: 370, top: 79 }],
  ['inside at the left edge', { ...line, left: 0, right: 20 }, { left: 8, top: 156 }],
  ['inside at the right edge', { ...line, left: 980, right: 1000 }, { left: 932, top: 156 }],
])('the button lies %s', (_where, selection, place) => expect(placePill(selection, 1000)).toEqual(place))

test.each([
  ['https://site.test/a', true],
  ['http://site.test/a#part', true],
  ['http://127.0.0.1:81/', false],
  ['https://site.test/#/desk', false],
  ['file:///app/index.html', false],
  ['', false],
])('the button is offered at %s: %s', (address, expected) => expect(hasSelectionAssist(address)).toBe(expected))
