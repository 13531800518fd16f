/*
 * Checks that `changeOf` finds the smallest middle of each line and that `applyChange` restores
 * the text from it.
 */
import { expect, test } from 'vitest'
import { applyChange, changeOf } from './textChange'

// The two faces differ only in their second UTF-16 unit, so half a character is the expected
// middle.
test.each([
  ['', '新的', '新的'],
  ['一二三', '', ''],
  ['一二三', '一二三', ''],
  ['一二三', '一二和三', '和'],
  ['哈哈', '哈哈哈', '哈'],
  ['哈哈哈', '哈哈', ''],
  ['一二\n一二', '一和二\n一和二\n三', '和和三'],
  ['笑😀了', '笑😁了', '\ude01'],
])('from %j to %j', (former, text, middle) => {
  const change = changeOf(former, text)
  expect(change.map((line) => line.middle).join('')).toBe(middle)
  expect(applyChange(former, change)).toBe(text)
})
