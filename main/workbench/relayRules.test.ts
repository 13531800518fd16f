/*
 * Feeds the three readers of `relayRules` with good and spoilt messages. What they share is
 * `state`, a valid preview with the single tab 7: the first two tests vary it, and the last one
 * uses it as what the desk shows when a command arrives.
 */
import { expect, test } from 'vitest'
import { readLayout, readPreviewCommand, readPreviewState } from './relayRules'

const tab = { id: 7, fileName: 'Plan.docx', fileType: 'docx' }
const state = {
  fileId: 7,
  tabs: [tab],
  fileName: 'Plan.docx',
  fileType: 'docx',
  collapsed: false,
  expanded: true,
  width: 400,
}

test('a valid preview state comes in window pixels, without what nobody asked for', () => {
  // Collapsed and expanded are both sent as true, and collapsed wins. The width becomes 400 × 1.25
  // = 500; `path` and `more` are dropped.
  const sent = { ...state, collapsed: true, tabs: [{ ...tab, path: '/secret' }], more: 1 }
  expect(readPreviewState(sent, 1.25)).toEqual({ ...state, collapsed: true, expanded: false, width: 500 })
})

// The rows after the first spoil one thing each, so that no other check can refuse them: the 201
// tabs have different ids, 7 among them, and fail by their number alone.
test.each([
  ['no object', 'state'],
  ['the same tab twice', { ...state, tabs: [tab, tab] }],
  ['201 tabs', { ...state, tabs: Array.from({ length: 201 }, (_, index) => ({ ...tab, id: index + 1 })) }],
  ['a file without a tab', { ...state, fileId: 8 }],
  ['one broken tab among good ones', { ...state, tabs: [tab, { ...tab, id: 0 }] }],
  ['a file type in capitals', { ...state, fileType: 'DOCX' }],
  ['a file type with a line after it', { ...state, fileType: 'docx\n' }],
  ['a long name', { ...state, fileName: 'a'.repeat(1025) }],
  ['an endless width', { ...state, width: Infinity }],
  ['a missing flag', { ...state, collapsed: undefined }],
])('a preview state with %s is refused', (_why, sent) => expect(readPreviewState(sent, 1)).toBeNull())

// The last value is the title expected, and undefined means that the whole layout is refused. A
// bad title costs only itself.
test.each([
  [
    'scaled, with a cut title',
    { canvasWidth: 200, sidebarWidth: 100, contentSurface: 'surface', title: 'a'.repeat(2000) },
    'a'.repeat(1024),
  ],
  ['a title that is no text', { canvasWidth: 200, sidebarWidth: 100, contentSurface: 'surface', title: 5 }, ''],
  ['an unknown surface', { canvasWidth: 200, sidebarWidth: 100, contentSurface: 'red' }, undefined],
  ['a negative width', { canvasWidth: -1, sidebarWidth: 100, contentSurface: 'surface' }, undefined],
])('title-bar layout: %s', (_why, sent, title) =>
  expect(readLayout(sent, 2)).toEqual(
    title === undefined ? null : { canvasWidth: 400, sidebarWidth: 200, contentSurface: 'surface', title },
  ),
)

// `close` passes with the unknown tab 9 because it needs no tab, and loses that field;
// `activate-tab` with 9 is refused.
test.each([
  [
    { fileId: 7, action: 'close', tabId: 9 },
    { fileId: 7, action: 'close' },
  ],
  [
    { fileId: 7, action: 'activate-tab', tabId: 7 },
    { fileId: 7, action: 'activate-tab', tabId: 7 },
  ],
  [{ fileId: 7, action: 'activate-tab', tabId: 9 }, null],
  [{ fileId: 8, action: 'close' }, null],
  [{ fileId: 7, action: 'delete' }, null],
  [null, null],
])('preview command %j', (sent, passedOn) => expect(readPreviewCommand(sent, state)).toEqual(passedOn))
