/** Writes figures as the formats of office files say, in the way of a Chinese office. */
import { addLocale, delocalize, format as write, formatColor, getLocale, isValidFormat } from 'numfmt'
import { digitsInChinese, numberInChinese } from './counting'

/** Offices take no longer ones, and each sign takes more time than the one before. */
const MOST_SIGNS = 255

const CHINESE = 'zh-CN'
// "aaa" writes "一", not "周一"
addLocale({ ...getLocale(CHINESE), ddd: ['日', '一', '二', '三', '四', '五', '六'] }, CHINESE)

const QUOTED = /"[^"]*"?|[\\!_*]./g
const IN_BRACKETS = /\[[^\]]*\]/g
/** Weekdays, halves of the day, and what the computer's owner has chosen. */
const ASKS_FOR_CHINESE = /a{3}|上午|\[\$-(?:F[48]00|x-sys)/i
/** Seconds may have decimals, too. */
const HAS_FIGURES = /(?<![.0])[#0?]/

const SECTION = /(?:"[^"]*"|[\\!_*].|[^;])+/g
const WORD = /"([^"]*)"?|\[\$([^\]-]+)[^\]]*\]|!(.)|[\\_*].|\[[^\]]*\]|G\/通用格式|上午\/下午|e[-+]|[a-z]+/gi

/** Stands in what is to have Chinese numerals. Behind it: which ones, and of words, days or figures. */
const MARK = /\ue000([12])([wdf])/

/** A part of a format in the words of the library. */
function translate(section: string): string {
  const bare = section.replaceAll(QUOTED, '').replaceAll(IN_BRACKETS, '')
  const hasFigures = HAS_FIGURES.test(bare)
  const plain = section.replaceAll(WORD, (word: string, text?: string, currency?: string, escaped?: string) => {
    // with its country a currency would change points and commas
    const shown = text ?? currency ?? escaped
    if (shown !== undefined) return `"${shown}"`
    if (word === '上午/下午') return 'AM/PM'
    if (/^e[-+]$/i.test(word)) return word.toUpperCase()
    // no days beside figures: these are units
    if (hasFigures && /^[a-z]/i.test(word)) return `"${word}"`
    if (!/^G\/|^\[[^ -~]/i.test(word)) return word
    const known = delocalize(word, CHINESE)
    // a colour that it doesn't know
    return known.includes('"') ? '' : known
  })
  const [, numerals] = /\[DBNum([12])\]/i.exec(section) ?? []
  if (!numerals) return plain
  const manner = !bare || /general|通用格式/i.test(bare) ? 'w' : hasFigures ? 'f' : 'd'
  return `"\ue000${numerals}${manner}"${plain}${bare ? '' : 'General'}`
}

const patterns = new Map<string, string>()

/** Each format is read once. One that nobody knows leaves figures as they are. */
function patternOf(format: string): string {
  if (format.length > MOST_SIGNS) return 'General'
  const known = patterns.get(format)
  if (known !== undefined) return known
  const country = ASKS_FOR_CHINESE.test(format.replaceAll(QUOTED, '')) ? '[$-804]' : ''
  const translated = country + format.replaceAll(SECTION, translate)
  const pattern = isValidFormat(translated) ? translated : 'General'
  patterns.set(format, pattern)
  return pattern
}

/** Hours, minutes or seconds that go on behind the day. */
const COUNTS_TIME = /\[(?:h+|m+|s+)\]/i
const HAS_CONDITION = /\[[<>=]/

/** The library begins to count each day below zero from its other end. */
function writeNegativeDuration(format: string, value: number): string {
  const [whole = '', below = '@'] = format.match(SECTION) ?? []
  if (!below.replaceAll(QUOTED, '').includes('@')) return formatNumber(below, -value)
  const text = formatNumber(whole, -value)
  return /[1-9]/.test(text) ? `-${text}` : text
}

/** What an office shows in a cell or a chart. Where nothing stands, nothing is shown. */
export function formatNumber(format: string, value: number | string | undefined): string {
  if (typeof value === 'number' && value < 0 && COUNTS_TIME.test(format) && !HAS_CONDITION.test(format))
    return writeNegativeDuration(format, value)
  // as a text, a number keeps all figures that it has
  if (format === '@' && typeof value === 'number') return String(Number(value.toPrecision(15))).toUpperCase()
  const text = write(patternOf(format), value)
  // the library gives a zero in "##0.0E+0" two more of them
  const written = value === 0 ? text.replace(/(?<![.\d])0+(?=0\.?0*E)/, '') : text
  const [mark, numerals, manner] = MARK.exec(written) ?? []
  if (!mark) return written
  const isFormal = numerals === '2'
  return written.replace(mark, '').replaceAll(/\d+/g, (digits: string, at: number, whole: string) => {
    const isWord = (manner === 'w' && whole[at - 1] !== '.') || (manner === 'd' && digits.length < 3)
    return isWord ? numberInChinese(Number(digits), isFormal, manner === 'd') : digitsInChinese(digits, isFormal)
  })
}

/** Formats such as "0.00;[Red]-0.00" give figures below zero a colour of their own. */
export const colorOfNumber = (format: string, value: number): string | undefined =>
  formatColor(patternOf(format), value)?.toString()

/** Older offices on the Mac count days from 1904, and say so in the file: their numbers are smaller by so much. */
export const DAYS_BEFORE_1904 = 1462

/** Whether a format writes days, and not only times or durations. */
export const writesDays = (format: string): boolean =>
  format.length <= MOST_SIGNS && /[yd]|m{3}|a{3}/i.test(format.replaceAll(QUOTED, '').replaceAll(IN_BRACKETS, ''))
