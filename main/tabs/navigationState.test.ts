/*
 * Checks when a tab offers to go back and forward, with one row for each rule; a row lists only
 * the flags that are true, and the others count as false.
 */
import { expect, test, vi } from 'vitest'
import { calculateSmartNavigationState } from './navigationState'

// Vitest lifts both mocks above the imports, so navigationState loads without the real Electron.
vi.mock('electron', () => ({ app: { isPackaged: false } }))
vi.mock('../messages')

const own = 'file:///app/index.html#/settings'
const site = 'https://site.test/'
const both = { canGoBack: true, canGoForward: true }

test.each([
  ['an outside site follows its page', site, { lastExternalUrl: site }, true, both, both],
  ['not after the host moved the tab', site, { isProgrammaticNavigation: true }, false, both, {}],
  ['an own page leads back to a site', own, { lastExternalUrl: site }, false, both, both],
  ['but not in a tab opened from another', own, { lastExternalUrl: site }, true, both, {}],
  ['nor where only own pages were', own, {}, false, both, {}],
  ['nor forward from the first page', own, { lastExternalUrl: site }, false, { canGoForward: true }, {}],
])('%s', (_why, address, history, hasParent, page, expected) => {
  const none = { canGoBack: false, canGoForward: false }
  // In the last row the page can't go back, which an own page needs for either direction, so its
  // forward flag is lost too.
  const state = calculateSmartNavigationState(address, history, hasParent, { ...none, ...page })
  expect(state).toEqual({ ...none, ...expected })
})
