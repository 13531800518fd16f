import { expect, test } from 'vitest'
import { applyChange, changeOf } from './textChange'

test.each([
  ['', '新的', '新的'],
  ['一二三', '', ''],
  ['一二三', '一二三', ''],
  ['一二三', '一二和三', '和'],
  ['哈哈', '哈哈哈', '哈'],
  ['哈哈哈', '哈哈', ''],
  ['笑😀了', '笑😁了', '\ude01'],
])('from "%s" to "%s"', (former, text, middle) => {
  const change = changeOf(former, text)
  expect(change.middle).toBe(middle)
  expect(applyChange(former, change)).toBe(text)
})
