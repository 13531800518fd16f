/*
 * Tables of inputs and expected results for the small helpers of this folder, and for the
 * functions that read blocks out of an answer's text. Most rows are edge cases: broken escapes,
 * missing parts, values out of range. The helpers that read the page's cookies or address get them
 * as arguments here, so nothing global has to be set up. Only the throttle test replaces the
 * clock, and it puts the real one back before it compares.
 */
import { expect, test, vi } from 'vitest'
import { getCookie, getQueryString, setQueryString } from './address'
import { getPercent, hasNoUrl, judgeIsTraceInfo, transformMultiModal } from '../../conversation/answerBlocks'
import { formatDateForDisplay, formatMilliseconds, shouldShowDate } from './dates'
import { extensionOf } from './fileKinds'
import { formatBytes, parseFileSizeToBytes } from './fileSize'
import { randomString } from './random'
import { throttle } from './timing'

// The text is split at ";" before anything is decoded, so "a=1%3Bsession=no" stays one entry that
// begins with "a=". Each entry is decoded by itself: a stray "%" leaves just that entry as it was.
test.each([
  ['first of equal names', 'a=1; session=x; session=y', 'x'],
  ['decoded', 'session=%E4%BD%A0', '你'],
  ['a stray "%" elsewhere', 'rate=100%; session=x', 'x'],
  ['a stray "%" in the value', 'session=100%', '100%'],
  ['an encoded ";" ends no entry', 'a=1%3Bsession=no; session=x', 'x'],
  ['a longer name', 'mysession=no', ''],
])('cookie: %s', (_why, cookies, value) => expect(getCookie('session', cookies)).toBe(value))

// Values go through decodeURI, which keeps "%26" escaped but turns "%E4%BD%A0" into its character.
// A missing name gives null, where a missing cookie gives an empty text.
test.each([
  ['?chatId=3&a=b%26c', 'a', 'b%26c'],
  ['?name=%E4%BD%A0', 'name', '你'],
  ['?myname=1', 'name', null],
  ['?name=100%', 'name', '100%'],
])('query %s has %s = %s', (query, name, value) => expect(getQueryString(name, query)).toBe(value))

// Zero counts as empty, like every falsy value. In the last row the first "?" stands behind the
// "#", so the route belongs to the base and the new parameter joins the query after it.
test.each([
  ['changes and adds', 'http://a.test/?x=1&y=2', { y: 3, z: 4 }, 'http://a.test/?x=1&y=3&z=4'],
  ['drops empty values', 'http://a.test/?x=1&y=2', { x: '', y: 0 }, 'http://a.test/'],
  ['keeps the route', 'file:///index.html?x=1#/desk', { x: '' }, 'file:///index.html#/desk'],
  ['a query behind the route', 'file:///index.html#/desk?x=1', { y: 2 }, 'file:///index.html#/desk?x=1&y=2'],
])('address: %s', (_why, address, parameters, expected) => expect(setQueryString(parameters, address)).toBe(expected))

test('throttle runs the first call at once, then one call per wait, and drops the others', () => {
  vi.useFakeTimers()
  const ran: string[] = []
  // The callback may read `began` before its declaration, because nothing runs until the first
  // call below.
  const run = throttle((call: string) => void ran.push(`${call} at ${performance.now() - began}`), 500)
  const began = performance.now()
  run('first')
  vi.advanceTimersByTime(100)
  run('second')
  vi.advanceTimersByTime(100)
  // The call at 100 ms waits until 600, so this one at 200 finds it waiting and is dropped; its
  // value never replaces "second".
  expect(run('third')).toBe(false)
  vi.runAllTimers()
  vi.useRealTimers()
  expect(ran).toEqual(['first at 0', 'second at 600'])
})

// With 48 characters, bytes from 240 up are thrown away, about one in 16. At this length one draw
// of 2000 bytes will hardly do, so the loop that draws again is tried too.
test('random texts have their length and no characters that look alike', () => {
  expect(randomString(2000)).toMatch(/^[A-HJKMNP-TW-Zabcdefhijkmnprstwxyz2-8]{2000}$/)
})

// Bytes have no decimals, and past the largest unit the number simply grows: 5 * 1024 ** 5 is 5 *
// 1024 TB.
test.each([
  [0, '0B'],
  [1023, '1023B'],
  [1536, '1.50KB'],
  [1_048_576, '1.00MB'],
  [5 * 1024 ** 5, '5120.00TB'],
])('%i bytes read %s', (bytes, text) => expect(formatBytes(bytes)).toBe(text))

test.each([
  ['12.5 MB', 13_107_200],
  ['2 kb', 2048],
  ['7', 7],
  ['', 0],
  ['abc', 0],
  ['-1KB', 0],
])('size "%s" is %i bytes', (text, bytes) => expect(parseFileSizeToBytes(text)).toBe(bytes))

test.each([
  ['report.final.pdf', 'pdf'],
  ['report.PDF', 'pdf'],
  ['pdf', ''],
  ['', ''],
])('"%s" ends with "%s"', (name, extension) => expect(extensionOf(name)).toBe(extension))

const base64 = (text: string): string => Buffer.from(text).toString('base64')
/**
 * The closing fence with its line break is four characters, which `slice(0, -4)` cuts off below.
 */
const video = '```multi_video\n{"title":"春天"}\n```'
test.each([
  ['plain', video, { type: 'multi_video', data: { title: '春天' } }],
  ['Base64', base64(video), { type: 'multi_video', data: { title: '春天' } }],
  ['no closing fence', video.slice(0, -4), { type: 'multi_video', data: { title: '春天' } }],
  ['broken content', '```multi_video\n{"title"', null],
  ['an ordinary answer', '你好', null],
])('media block: %s', (_why, answer, block) => expect(transformMultiModal(answer)).toEqual(block))

// The second answer is encoded, has no closing fence and has a space before the sign, yet both
// must read the same.
test.each(['```taskCompletion\n42%\n```', base64('```taskCompletion\n42 %')])('completion of %s', (answer) =>
  expect(getPercent(answer)).toBe('42%'),
)

test.each([
  ['```ragDoc\n[]', false],
  [' ```ragDoc\n[]', true],
  ['```python\n', true],
])('%j is no source block: %s', (answer, expected) => expect(judgeIsTraceInfo(answer)).toBe(expected))

test.each([
  ['see https://a-b.test/x', false],
  ['version 1.5', false],
  ['你好。再见', true],
])('"%s" has no address: %s', (text, expected) => expect(hasNoUrl(text)).toBe(expected))

// Times without a zone are read as local time, so the days hold wherever the test runs. The third
// entry is the first of 2024 and shows its year again.
test('a history list shows a day and a year where it comes to them first', () => {
  const times = ['2025-01-02 09:00:00', '2025-01-02 08:00:00', '2024-12-31 23:59:59']
  const list = times.map((updateTime) => ({ updateTime }))
  expect(list.map((item, index) => shouldShowDate(index, item, list))).toEqual([true, false, true])
  expect(list.map(({ updateTime }, index) => formatDateForDisplay(updateTime, index, list))).toEqual([
    { year: '2025', month: '01', day: '02', dateKey: 20250102, showYear: true },
    { year: '2025', month: '01', day: '02', dateKey: 20250102, showYear: false },
    { year: '2024', month: '12', day: '31', dateKey: 20241231, showYear: true },
  ])
})

// Parts of a second are cut, not rounded: 125999 is 125 seconds, so 2 minutes and 5. The sign is
// ignored.
test.each([
  ['125999', { min: 2, sec: 5 }],
  [-61_000, { min: 1, sec: 1 }],
  ['abc', { min: 0, sec: 0 }],
])('%s milliseconds', (milliseconds, expected) => expect(formatMilliseconds(milliseconds)).toEqual(expected))
