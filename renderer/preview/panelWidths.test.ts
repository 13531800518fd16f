/*
 * Checks the preview's width on both sides of 820 px, where half the layout gives way to 460.
 */
import { expect, test } from 'vitest'
import { filePreviewWidth } from './panelWidths'

test.each([
  [1000, null, 460],
  [820, null, 460],
  [819, null, 409.5],
  [640, null, 320],
  [640, 1280, 1280],
])('beside a layout of %i px (expanded to %s) the preview takes %f px', (layout, expandedTo, width) =>
  expect(filePreviewWidth(layout, expandedTo)).toBe(width),
)
