/** Writes figures as Chinese offices do. The reader of tables knows the formats of English ones. */
import { SSF } from '@e965/xlsx'
import { digitsInChinese, numberInChinese } from '../office/counting'
import { QUOTED, scaleFigure, sectionFor } from '../office/numberFormats'

/** Formats that a file only counts: their look is that of the country. */
const COUNTED: Record<number, string> = {
  5: '"¥"#,##0;"¥"\\-#,##0',
  6: '"¥"#,##0;[Red]"¥"\\-#,##0',
  7: '"¥"#,##0.00;"¥"\\-#,##0.00',
  8: '"¥"#,##0.00;[Red]"¥"\\-#,##0.00',
  14: 'yyyy/m/d',
  22: 'yyyy/m/d h:mm',
  27: 'yyyy"年"m"月"',
  28: 'm"月"d"日"',
  29: 'm"月"d"日"',
  30: 'm-d-yy',
  31: 'yyyy"年"m"月"d"日"',
  32: 'h"时"mm"分"',
  33: 'h"时"mm"分"ss"秒"',
  34: '上午/下午h"时"mm"分"',
  35: '上午/下午h"时"mm"分"ss"秒"',
  36: 'yyyy"年"m"月"',
  42: '_ "¥"* #,##0_ ;_ "¥"* \\-#,##0_ ;_ "¥"* "-"_ ;_ @_ ',
  44: '_ "¥"* #,##0.00_ ;_ "¥"* \\-#,##0.00_ ;_ "¥"* "-"??_ ;_ @_ ',
  50: 'yyyy"年"m"月"',
  51: 'm"月"d"日"',
  52: 'yyyy"年"m"月"',
  53: 'm"月"d"日"',
  54: 'm"月"d"日"',
  55: '上午/下午h"时"mm"分"',
  56: '上午/下午h"时"mm"分"ss"秒"',
  57: 'yyyy"年"m"月"',
  58: 'm"月"d"日"',
}

/** Undefined where the reader of tables says the right one. */
export const countedFormat = (id: number): string | undefined => COUNTED[id]

/** What the reader of tables writes in another way, or not at all. */
const IS_FOREIGN = /[#0?][-+][#0?]|aaa|!|"\."|\\\.|\[DBNum|\[\$-[^\]]*(804|F[48]00)\]|[^\x20-\x7e]/i

export const isForeignFormat = (format: string): boolean => IS_FOREIGN.test(format)

const WEEKDAYS = '日一二三四五六'
const weekdayOf = (day: number): string => WEEKDAYS[new Date(Date.UTC(1899, 11, 30 + Math.floor(day))).getUTCDay()]!

const SYSTEM_DAY = 'yyyy"年"m"月"d"日"'
const TOKEN = /"[^"]*"|[\\!].|\[[^\]]*\]|上午\/下午|AM\/PM|G\/通用格式|General|a{3,4}|d{4}|[^\x20-\x7e]+|[^]/gi

/** The same format in the words of the reader of tables. */
function translate(section: string, figure: number): string {
  if (/\[\$-F800\]/i.test(section)) return SYSTEM_DAY
  if (/\[\$-F400\]/i.test(section)) return 'h:mm:ss'
  const isChinese = /\[\$-[^\]]*804\]/.test(section)
  return section.replaceAll(TOKEN, (token: string, at: number) => {
    // as in "0+000": the reader of tables would lose figures in front of it
    if (/^[-+]$/.test(token) && /[#0?]/.test(section[at - 1] ?? '')) return `"${token}"`
    if (token.startsWith('!')) return `\\${token[1]}`
    if (/^\[(DBNum|\$-|[<>=])/i.test(token)) return ''
    // the reader of tables leaves out what stands beside it
    if (/^G/i.test(token) && token.length > 1) return `"${SSF.format('General', figure)}"`
    if (/^a{3,4}$|^d{4}$/i.test(token))
      return /^d/i.test(token) && !isChinese ? token : `"${token.length === 4 ? '星期' : ''}${weekdayOf(figure)}"`
    if (/^am/i.test(token) && isChinese) return '上午/下午'
    return /^[^\x20-\x7e]+$/.test(token) && token !== '上午/下午' ? `"${token}"` : token
  })
}

export function formatNumber(format: string, value: number): string {
  if (!isForeignFormat(format)) return SSF.format(format, value)
  const { section, isBelowZero } = sectionFor(format, value)
  const { format: scaled, figure } = scaleFigure(section, isBelowZero ? -value : value)
  const plain = translate(scaled, figure)
  const numerals = /\[DBNum([12])\]/i.exec(section)?.[1]
  if (!numerals) return SSF.format(plain, figure)
  const isFormal = numerals === '2'
  const hasWords = /general|通用格式/i.test(section)
  const isDay = !hasWords && /[ymdhs]/i.test(plain.replaceAll(QUOTED, ''))
  return SSF.format(plain, figure).replaceAll(/\d+/g, (digits: string, at: number, whole: string) => {
    const isWord = (hasWords && whole[at - 1] !== '.') || (isDay && digits.length < 3)
    return isWord ? numberInChinese(Number(digits), isFormal, isDay) : digitsInChinese(digits, isFormal)
  })
}
