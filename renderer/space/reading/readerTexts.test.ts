import { expect, test } from 'vitest'
import { formatReaderDate, formatReaderFileSize } from './readerTexts'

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
