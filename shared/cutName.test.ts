/*
 * Checks that names end at 30 UTF-16 units without splitting a sign.
 */
import { expect, test } from 'vitest'
import { cutName } from './cutName'

/**
 * 29 units leave room for one more: "二" fits, the two-unit bowl doesn't.
 */
const long = '一'.repeat(29)
// The family takes 8 units, and 24 + 8 is over 30; the cut ends there, although "好" alone would
// fit.
test.each([
  ['short', ' 讲一个故事 ', '讲一个故事'],
  ['a letter in the last place', `${long}二三`, `${long}二`],
  ['a sign of two units', `${long}🍜面`, long],
  ['a family, which is one sign', `${'一'.repeat(24)}👨‍👩‍👧好`, '一'.repeat(24)],
])('%s', (_what, question, name) => expect(cutName(question)).toBe(name))
