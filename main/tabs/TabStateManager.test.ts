/*
 * Checks which tab comes forward when one is closed, by setting the manager's fields directly and
 * asking tabAfterClosing, which itself closes nothing.
 */
import { expect, test } from 'vitest'
import { type BrowserTab, TabStateManager } from './TabStateManager'

// In the second case tab 3 stands at index 1; without it [2, 4] remain, and index 1 there is 4,
// the right neighbour.
test.each([
  ['its parent', { open: [1, 2, 3], active: 3, parents: { 3: 1 }, closed: 3 }, 1],
  ['its right neighbour when the parent is gone', { open: [2, 3, 4], active: 3, parents: { 3: 1 }, closed: 3 }, 4],
  ['its left neighbour at the end', { open: [1, 2, 3], active: 3, parents: {}, closed: 3 }, 2],
  ['the parent of a tab in the background', { open: [1, 2, 3], active: 3, parents: { 2: 1 }, closed: 2 }, 1],
  ['what was shown', { open: [1, 2, 3], active: 3, parents: {}, closed: 2 }, undefined],
  ['nothing after the last', { open: [1], active: 1, parents: {}, closed: 1 }, undefined],
])('closing a tab shows %s', (_what, { open, active, parents, closed }, next) => {
  const state = new TabStateManager()
  state.tabs = open.map((id) => ({ id }) as BrowserTab)
  state.activeTabId = active
  for (const [id, parent] of Object.entries(parents)) state.parentTabMap.set(Number(id), parent)
  expect(state.tabAfterClosing(closed)).toBe(next)
})
