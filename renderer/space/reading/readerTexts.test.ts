/*
 * Checks the rounding of sizes, the wording of times and the order of periods, each at values
 * close to where the result changes.
 */
import { expect, test } from 'vitest'
import { byPeriod } from './byPeriod'
import { formatReaderDate, formatReaderFileSize } from './readerTexts'

// The unit is chosen before rounding: one byte below a megabyte is still KB, though it rounds to
// 1024.00.
test.each([
  [1024, '1.00KB'],
  [1_048_575, '1024.00KB'],
  [1_048_576, '1.00MB'],
])('%d bytes are %s', (bytes, text) => expect(formatReaderFileSize(bytes)).toBe(text))

test('times of today need no day', () => {
  const today = new Date()
  today.setHours(9, 5)
  expect(formatReaderDate(today.toISOString())).toBe('今天09:05')
  expect(formatReaderDate('2025-03-08 19:30:00')).toBe('03月08日 19:30')
})

test('readings are ordered by periods, not within them', () => {
  const now = new Date('2026-06-15T12:00:00')
  const at = (updateTime: string) => ({ chatId: updateTime, fileNames: [], fileIds: [], size: 0, updateTime })
  const times = [
    '2026-06-07 09:00:00',
    '2026-06-14 09:00:00',
    '2026-06-15 00:00:00',
    '2025-01-01 00:00:00',
    '2026-06-15 11:00:00',
  ]
  // The 7th is 7 days and 15 hours before midnight, so it falls behind the 14th.
  expect(byPeriod(times.map(at), now).map(({ updateTime }) => times.indexOf(updateTime))).toEqual([2, 4, 1, 0, 3])
})
