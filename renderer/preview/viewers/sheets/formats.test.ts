/*
 * Runs formatNumber over rows of format, figure and expected text, and compares the whole text,
 * outer spaces included. The rows cover sections, scaling, Chinese numerals, dates and clock
 * times; the last three take their format from countedFormat by number.
 */
import { expect, test } from 'vitest'
import { countedFormat, formatNumber } from './formats'

/**
 * The whole part counts days and falls on Monday, 5 January 2026; the .6 is 14.4 hours, so 14:24.
 */
const DAY = 46_027.6

test.each([
  ['0!.0,"万"', 12_345, '1.2万'],
  ['[>=100000000]0.00,,"亿";[>=10000]0!.0,"万";0', 1_234_567, '123.5万'],
  ['[>=100000000]0.00,,"亿";[>=10000]0!.0,"万";0', 99, '99'],
  ['#,##0.00元;[红色]-#,##0.00元', -12, '-12.00元'],
  ['_ ¥* #,##0.00_ ;_ ¥* \\-#,##0.00_ ', 1234.5, ' ¥1,234.50 '],
  ['[DBNum2][$-804]General"元整"', 10_500, '壹万零伍佰元整'],
  ['[DBNum2][$-804]General', 1234.5, '壹仟贰佰叁拾肆.伍'],
  ['[DBNum1][$-804]General', 100_010, '一十万〇一十'],
  ['[DBNum1][$-804]General', 120_000_000, '一亿二千万'],
  ['[DBNum1][$-804]yyyy"年"m"月"d"日"', 46_041, '二〇二六年一月十九日'],
  ['yyyy/m/d aaaa', DAY, '2026/1/5 星期一'],
  ['[$-804]yyyy"年"m"月"d"日" dddd', DAY, '2026年1月5日 星期一'],
  ['aaa;@', DAY, '一'],
  ['[$-F800]dddd\\,\\ mmmm\\ dd\\,\\ yyyy', DAY, '2026年1月5日'],
  ['[$-F400]h:mm:ss\\ AM/PM', DAY, '14:24:00'],
  ['[$-804]AM/PM h"时"mm"分"', DAY, '下午 2时24分'],
  ['"K"0+000', 12_345, 'K12+345'],
  ['000-0000;"少"0-00', -12_345, '少123-45'],
  [countedFormat(14)!, DAY, '2026/1/5'],
  [countedFormat(34)!, DAY, '下午2时24分'],
  [countedFormat(31)!, DAY, '2026年1月5日'],
])('the format %s writes %d as %s', (format, value, text) => expect(formatNumber(format, value)).toBe(text))
