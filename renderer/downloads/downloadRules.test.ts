/*
 * Checks the pure rules for downloads: the texts for size and time, the outcome, the moves between
 * the two lists and the grouping by day. The clock is a fixed NOW that is passed in, so results
 * don't depend on when the tests run. record fills in whatever fields a case doesn't name.
 */
import { expect, test } from 'vitest'
import type { DownloadRecord } from '../../shared/channels/downloads'
import { applyRecord, formatRemainingTime, groupByDay, outcomeOf, sizeText } from './downloadRules'

/**
 * Months count from 0, so this is noon on 10 March, local time. Noon leaves room on both sides, so
 * that 24 hours earlier is surely the day before.
 */
const NOW = new Date(2026, 2, 10, 12).getTime()
/**
 * Started ten seconds before NOW: 10,000 bytes received make a rate of 1000 bytes a second.
 */
const record = (fields: Partial<DownloadRecord>): DownloadRecord => ({
  id: 'a',
  filename: 'a.txt',
  url: '',
  savePath: '',
  startTime: NOW - 10_000,
  totalBytes: 0,
  receivedBytes: 0,
  state: 'progressing',
  mime: '',
  ...fields,
})

// At that rate 500,000 missing bytes take 500 seconds, rounded up to 9 minutes; 5,000,000 take
// 5000 seconds, which is one hour and 1400 seconds, or 24 minutes; 5500 take 5.5 seconds, shown as
// 6.
test.each<[Partial<DownloadRecord>, string, string]>([
  [{}, '0 B/0 B', '剩余 计算中...'],
  [{ receivedBytes: 1536 }, '1.5 KB', '剩余 计算中...'],
  [{ receivedBytes: 10_000, totalBytes: 510_000 }, '9.8 KB/498.0 KB', '剩余 9 分钟'],
  [{ receivedBytes: 10_000, totalBytes: 5_010_000 }, '9.8 KB/4.8 MB', '剩余 1小时24分钟'],
  [{ receivedBytes: 10_000, totalBytes: 15_500 }, '9.8 KB/15.1 KB', '剩余 6 秒'],
  [{ receivedBytes: 1024, totalBytes: 1024 }, '1.0 KB', '剩余 0 秒'],
  [{ receivedBytes: 400, totalBytes: 1024, state: 'paused' }, '1.0 KB', '已暂停'],
  [{ receivedBytes: 1536, state: 'paused' }, '1.5 KB', '已暂停'],
  [{ totalBytes: 3 * 1024 ** 4, state: 'completed' }, '3.0 TB', ''],
])('%j reads %s, %s', (fields, size, time) => {
  expect(sizeText(record(fields))).toBe(size)
  expect(formatRemainingTime(record(fields), NOW)).toBe(time)
})

test.each<[Partial<DownloadRecord>, string]>([
  [{ state: 'cancelled', isUserCancelled: true, fileDeleted: true }, 'removed'],
  [{ state: 'cancelled', isUserCancelled: true, fileDeleted: false }, 'cancelled'],
  [{ state: 'completed', fileDeleted: true }, 'missing'],
  [{ state: 'interrupted' }, 'interrupted'],
])('%j counts as %s', (fields, kind) => expect(outcomeOf(record(fields)).kind).toBe(kind))

test('a download moves from the active ones to the top of the history, once', () => {
  const [old, running] = [record({ id: 'old', state: 'completed' }), record({ id: 'new' })]
  let lists = applyRecord({ active: [], history: [old] }, running)
  lists = applyRecord(lists, { ...running, receivedBytes: 5 })
  expect(lists).toEqual({ active: [{ ...running, receivedBytes: 5 }], history: [old] })
  const done = record({ id: 'new', state: 'completed' })
  // The same final news comes twice; the second must replace the first and not add another entry.
  for (let times = 0; times < 2; times++) lists = applyRecord(lists, done)
  expect(lists).toEqual({ active: [], history: [done, old] })
})

test('records stand under the day on which they began', () => {
  const yesterday = record({ id: 'y', startTime: NOW - 24 * 3_600_000 })
  // 'b' comes behind yesterday's record and must still join 'a' under today. The other day's name
  // depends on the locale, so the check only asks whether a name is '今天'.
  const days = groupByDay([record({}), yesterday, record({ id: 'b' })], new Date(NOW))
  expect(days.map(([day, records]) => [day === '今天', records.map(({ id }) => id)])).toEqual([
    [true, ['a', 'b']],
    [false, ['y']],
  ])
})
