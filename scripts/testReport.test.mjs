/*
 * Checks how test runs are counted when a file gets a second try: the file's second result
 * replaces its first, while errors of both runs are added to the failures.
 */
import { expect, test } from 'vitest'
import { countRuns, withSecondTry } from './testReport.mjs'

const steady = { passed: 5, failed: 0 }
const broken = { passed: 2, failed: 1 }
const mended = { passed: 3, failed: 0 }

test.each([
  ['a file that passes alone', 0, { files: { b: mended }, errors: 0 }, { passed: 8, failed: 0 }],
  ['an error of the first run stands', 1, { files: { b: mended }, errors: 0 }, { passed: 8, failed: 1 }],
  ['an error of the second run counts', 0, { files: { b: mended }, errors: 1 }, { passed: 8, failed: 1 }],
  ['a file that fails again', 0, { files: { b: broken }, errors: 0 }, { passed: 7, failed: 1 }],
  ['a second run that never came to it', 0, { files: {}, errors: 0 }, { passed: 7, failed: 1 }],
])('after a second try: %s', (_why, errors, again, expected) => {
  // With `mended` the sum is 5 + 3 = 8 passed; without a second result `broken` stands, giving 7
  // passed and 1 failed.
  const first = { files: { a: steady, b: broken }, errors }
  expect(countRuns([withSecondTry(first, again)])).toEqual(expected)
})
