/*
 * Checks the arithmetic of dragging a handle and the addresses built for the object store, both as
 * plain functions without an editor.
 */
import { expect, test } from 'vitest'
import { buildUrl } from './OssImageUrlHelper'
import { type Handle, resizedTo } from './resizedTo'

// With a ratio of 2, "too small" gives 400 - 320 = 80 wide and 40 high, so the height is raised to
// 50 and the width to 100.
test.each<[string, Handle, number, number, [number, number]]>([
  ['to the right', 'e', 100, 0, [500, 250]],
  ['to the left at the left side', 'sw', -100, 30, [500, 250]],
  ['down', 's', 0, 50, [500, 250]],
  ['too small', 'e', -320, 0, [100, 50]],
  ['through itself', 'n', 0, 900, [100, 50]],
  ['wider than the text', 'e', 900, 0, [760, 380]],
])('a picture of 400 × 200 dragged %s', (_how, handle, dx, dy, [width, height]) => {
  expect(resizedTo(handle, { width: 400, height: 200 }, dx, dy, 760)).toEqual({ width, height })
})

/**
 * The queries expected below appear only if the configured picture store matches this host and
 * port.
 */
const stored = 'http://127.0.0.1:8787/pictures/a.png'
test.each([
  ['scaled', `${stored}?fileId=1`, { resize: { width: 300.4 } }, '?x-oss-process=image/resize,m_lfit,w_300,limit_1'],
  [
    'scaled and smaller',
    stored,
    { resize: { width: 300 }, quality: 80 },
    '?x-oss-process=image/resize,m_lfit,w_300,limit_1/quality,q_80',
  ],
  ['as it is', stored, {}, ''],
])('the object store gives a picture %s', (_how, address, processing, query) => {
  expect(buildUrl(address, processing)).toBe(stored + query)
})
test('other hosts are asked for nothing special', () => {
  expect(buildUrl('https://a.example/b.png?c=d', { quality: 80 })).toBe('https://a.example/b.png')
})
