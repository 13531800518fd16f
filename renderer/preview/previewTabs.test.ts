/*
 * Checks on plain state values, without a store, which tab is active after a file is opened again
 * or closed.
 */
import { expect, test } from 'vitest'
import { closeTab, noPreviews, openTab, type PreviewTabs } from './previewTabs'

/**
 * Two calls with one name differ only in the signature, which previewIdentity drops, while
 * `version` stays part of the identity.
 */
const file = (name: string, signature = '1') => ({
  name,
  ext: 'pdf',
  previewUrl: `https://files.test/${name}?version=2&Signature=${signature}`,
})
/**
 * The tabs get the ids 1, 2 and 3, and the last stays active.
 */
const three = ['a', 'b', 'c'].map((name) => file(name)).reduce<PreviewTabs>(openTab, noPreviews)

test('opening a file again returns to its tab, with the link that was signed anew', () => {
  const { tabs, activeId } = openTab(three, file('a', '2'))
  expect([tabs.length, activeId]).toEqual([3, 1])
  expect(tabs[0]).toMatchObject({ file: file('a', '2'), openings: 2 })
})

test.each([
  ['the active one in the middle: its right neighbour', { ...three, activeId: 2 }, 2, 3],
  ['the active one at the end: the new last one', three, 3, 2],
  ['another one: the same as before', three, 1, 3],
  ['the only one: none', openTab(noPreviews, file('a')), 1, 0],
])('closing %s shows', (_which, state, closed, shown) => expect(closeTab(state, closed).activeId).toBe(shown))
