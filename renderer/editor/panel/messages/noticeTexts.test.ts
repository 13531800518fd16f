/*
 * Pins the wording of ages and metadata in notices, with the current time passed in so that
 * results don't depend on the clock.
 */
import { expect, test } from 'vitest'
import { formatMetadataLabel, formatMetadataValue, formatRelativeTime } from './noticeTexts'

/**
 * Built in local time, as the formatter writes local time; month 0 is January.
 */
const now = new Date(2025, 0, 7, 14, 5).getTime()

test.each([
  [-5, '刚刚'],
  [0.5, '刚刚'],
  [2.1, '2分钟前'],
  [5 * 60, '09:05'],
  [2 * 24 * 60 + 5 * 60, '1月5日 09:05'],
])('%s minutes ago', (minutes, text) => expect(formatRelativeTime(new Date(now - minutes * 60_000), now)).toBe(text))

test.each([
  ['bytes_transferred', 1536, '传输字节 1.5 KB'],
  ['retry_count', true, 'Retry Count 是'],
  ['limit', 1024, 'Limit 1024'],
])('%s', (key, value, text) => expect(`${formatMetadataLabel(key)} ${formatMetadataValue(value)}`).toBe(text))
