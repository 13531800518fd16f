/*
 * Checks timeAgo against a fixed now: one case for each wording, and one for an empty time.
 */
import { expect, test } from 'vitest'
import { timeAgo } from './timeAgo'

const now = new Date('2026-03-15 12:00:00').getTime()

test.each([
  ['2026-03-15 11:30:00', '刚刚'],
  ['2026-03-15 07:00:00', '5小时前'],
  ['2026-03-12 11:00:00', '3天前'],
  ['2026-03-05 12:00:00', '3月5日'],
  ['', ''],
])('%j was %j', (time, words) => expect(timeAgo(time, now)).toBe(words))
