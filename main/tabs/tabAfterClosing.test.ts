/*
 * Runs `tabAfterClosing` on small rows of tabs, given as ids with a separate map of parents, and
 * compares the id of the tab to show next.
 */
import { expect, test } from 'vitest'
import { tabAfterClosing } from './tabAfterClosing'

// Closing 3 in [2, 3, 4] leaves [2, 4], where its old position 1 now holds 4.
test.each([
  ['its parent', { open: [1, 2, 3], active: 3, parents: { 3: 1 }, closed: 3 }, 1],
  ['its right neighbour when the parent is gone', { open: [2, 3, 4], active: 3, parents: { 3: 1 }, closed: 3 }, 4],
  ['its left neighbour at the end', { open: [1, 2, 3], active: 3, parents: {}, closed: 3 }, 2],
  ['the parent of a tab in the background', { open: [1, 2, 3], active: 3, parents: { 2: 1 }, closed: 2 }, 1],
  ['what was shown', { open: [1, 2, 3], active: 3, parents: {}, closed: 2 }, undefined],
  ['nothing after the last', { open: [1], active: 1, parents: {}, closed: 1 }, undefined],
])('closing a tab shows %s', (_what, { open, active, parents, closed }, next) => {
  // A tab that is missing from `parents` gets an undefined parent, which equals no id.
  const tabs = open.map((id) => ({ id, parentId: (parents as Record<number, number>)[id] }))
  expect(tabAfterClosing(tabs, active, closed)).toBe(next)
})
