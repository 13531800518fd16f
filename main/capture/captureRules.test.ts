/*
 * Checks the arithmetic of the capture window and the launcher, the matching of screen sources to
 * displays, and the file names. The sample display has negative coordinates, a fractional width
 * and a work area smaller than its bounds, so mixing these up changes the results.
 */
import { expect, test } from 'vitest'
import { centreOn, placeHigh, QUICK_CLIENT_SIZES } from '../quickAsk/launcherPlace'
import { captureDisplayOf, fileNameAt, panelOn, sourceOf } from './captureRules'

/** A fine display at the left of the first one, with a bar of the system at its top. */
const left = {
  id: 7,
  bounds: { x: -1440, y: 100, width: 1440.5, height: 900 },
  workArea: { x: -1440, y: 125, width: 1440, height: 875 },
  scaleFactor: 2,
}

// The width 1440.5 is floored to 1440. The panel then lies at x = -1440 + (1440 - 500) / 2 = -970
// and y = 100 + (900 - 350) / 2 = 375.
test('everything lies on the display that it belongs to, left of the first one, too', () => {
  const display = captureDisplayOf(left)
  expect(display).toEqual({ id: 7, x: -1440, y: 100, width: 1440, height: 900, scaleFactor: 2 })
  expect(panelOn(display)).toEqual({ x: -970, y: 375, width: 500, height: 350 })
  expect(centreOn(left, QUICK_CLIENT_SIZES.collapsed)).toEqual({ x: -995, y: 482, width: 550, height: 160 })
  expect(placeHigh(left, QUICK_CLIENT_SIZES.expanded)).toEqual({ x: -995, y: 216, width: 550, height: 600 })
  // Only 555 high, this work area can't hold the expanded height of 600, so the height is cut.
  const low = { workArea: { x: 0, y: 0, width: 1280, height: 555 } }
  expect(placeHigh(low, QUICK_CLIENT_SIZES.expanded)).toEqual({ x: 365, y: 0, width: 550, height: 555 })
})

// In the third case 'screen:70:0' stands first on purpose: it would match if the colon after the 7
// were left out of the prefix.
test.each([
  ['the only one, whatever it is called', [{ id: 'portal', display_id: '' }], 'portal'],
  [
    'by its display',
    [
      { id: 'screen:0:0', display_id: '3' },
      { id: 'screen:1:0', display_id: '7' },
    ],
    'screen:1:0',
  ],
  [
    'by its own name',
    [
      { id: 'screen:70:0', display_id: '' },
      { id: 'screen:7:0', display_id: '' },
    ],
    'screen:7:0',
  ],
  [
    'none of them',
    [
      { id: 'screen:1:0', display_id: '1' },
      { id: 'screen:2:0', display_id: '2' },
    ],
    undefined,
  ],
])('the picture of a display: %s', (_how, sources, expected) => expect(sourceOf(sources, left)?.id).toBe(expected))

// Month 0 is January, hence 01, and 42 milliseconds are padded to 042.
test('files are named by the moment', () =>
  expect(fileNameAt(new Date(2026, 0, 3, 9, 5, 7, 42))).toBe('20260103090507042.png'))
