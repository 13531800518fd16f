/*
 * Checks findSettings against the real section list: keyword hits, blanks around the text, several
 * hits in order, no hit, and a section withheld from the user.
 */
import { expect, test } from 'vitest'
import { findSettings } from './findSettings'
import { sections } from './sections'

test.each([
  ['直连', ['网络代理']],
  [' 字体 ', ['字体大小']],
  ['统计', ['隐私与账户']],
  ['快捷', ['快捷键设置', '记忆管理']],
  ['没有的东西', []],
])('"%s" finds %j', (text, titles) => expect(findSettings(text, sections).map(({ title }) => title)).toEqual(titles))

test('what the user may not open is not found', () =>
  expect(
    findSettings(
      '记忆',
      sections.filter(({ id }) => id !== 'individuation'),
    ),
  ).toEqual([]))
