/*
 * Checks day labels against a fixed time just after midnight, where calendar days count and not
 * hours passed.
 */
import dayjs from 'dayjs'
import { expect, test } from 'vitest'
import { formatVersionDayLabel } from './versionLabels'

test.each([
  ['2024-03-01T00:05', '今天'],
  ['2024-02-29T23:55', '昨天'],
  ['2024-02-28T23:55', '2月28日'],
  ['2023-12-31T09:07', '2023年12月31日'],
])('on 1 March, %s is %s', (time, label) => expect(formatVersionDayLabel(time, dayjs('2024-03-01T00:10'))).toBe(label))
