/** How lists count. */
const DIGITS = '〇一二三四五六七八九'
const STEMS = '甲乙丙丁戊己庚辛壬癸'
const BRANCHES = '子丑寅卯辰巳午未申酉戌亥'
/**
 * Falls from large to small, with pairs such as "cm" in between: `roman` takes the first that fits
 * and relies on this order.
 */
const ROMAN: [number, string][] = [
  [1000, 'm'],
  [900, 'cm'],
  [500, 'd'],
  [400, 'cd'],
  [100, 'c'],
  [90, 'xc'],
  [50, 'l'],
  [40, 'xl'],
  [10, 'x'],
  [9, 'ix'],
  [5, 'v'],
  [4, 'iv'],
  [1, 'i'],
]

/** As on cheques: nobody can make another number of it. */
const FORMAL_DIGITS = '零壹贰叁肆伍陆柒捌玖'
/**
 * Units within a group of four digits, picked by the place modulo four.
 */
const [UNITS, FORMAL_UNITS] = [
  ['', '十', '百', '千'],
  ['', '拾', '佰', '仟'],
]
/**
 * One for each group of four digits from the right, enough for the 16 digits that
 * `numberInChinese` accepts.
 */
const GROUPS = ['', '万', '亿', '万亿']

/** "二〇二六" */
export const digitsInChinese = (digits: string, isFormal = false): string =>
  digits.replaceAll(/\d/g, (digit) => (isFormal ? FORMAL_DIGITS : DIGITS)[Number(digit)]!)

/** "一百二十三". @param isShort "十二" in place of "一十二" */
export function numberInChinese(count: number, isFormal = false, isShort = false): string {
  const digits = String(count)
  // Negative numbers, fractions and longer ones come back in figures.
  if (!/^\d{1,16}$/.test(digits)) return digits
  const units = isFormal ? FORMAL_UNITS : UNITS
  const zero = isFormal ? '零' : '〇'
  let text = ''
  for (const [index, digit] of digits.split('').entries()) {
    const place = digits.length - index - 1
    if (digit !== '0') text += digitsInChinese(digit, isFormal) + units[place % 4]!
    else if (!text.endsWith(zero)) text += zero
    // A group of zeros gets no sign of its own: 100000000 is "一亿", without "万".
    const hasGroup = place % 4 === 0 && /[1-9]/.test(digits.slice(Math.max(0, index - 3), index + 1))
    // Zeros at the end of a group aren't spoken, those within are: 10500 becomes "一万〇五百".
    if (hasGroup) text = text.replace(new RegExp(`${zero}$`), '') + GROUPS[place / 4]!
  }
  // A lone zero has to stay, or 0 would be written as nothing.
  const written = text.length > 1 ? text.replace(new RegExp(`${zero}$`), '') : text
  // Applies at the start alone: 15 becomes "十五", while 115 keeps its "一十".
  return isShort ? written.replace(/^一十|^壹拾/, (ten) => ten[1]!) : written
}

/** In lists: "二十三", and "一百零五" */
const chinese = (count: number): string => numberInChinese(count, false, true).replaceAll('〇', '零')

function roman(count: number): string {
  // Larger counts stop at 3999, which also bounds the loop; zero gives an empty text.
  let [rest, text] = [Math.min(count, 3999), '']
  for (const [value, sign] of ROMAN)
    while (rest >= value) {
      text += sign
      rest -= value
    }
  return text
}

/** "a" to "z", then "aa". */
const letters = (count: number): string =>
  count > 0 ? String.fromCharCode(97 + ((count - 1) % 26)).repeat(Math.ceil(count / 26)) : ''

/**
 * The circled signs for 1 to 20 follow one another from 0x2460; 21 becomes "(21)".
 */
const circled = (count: number): string =>
  count > 0 && count <= 20 ? String.fromCodePoint(0x245f + count) : `(${count})`

const FORMATS: Record<string, (count: number) => string> = {
  lowerRoman: roman,
  upperRoman: (count) => roman(count).toUpperCase(),
  lowerLetter: letters,
  upperLetter: (count) => letters(count).toUpperCase(),
  chineseCounting: chinese,
  chineseCountingThousand: chinese,
  chineseLegalSimplified: chinese,
  japaneseCounting: chinese,
  taiwaneseCountingThousand: chinese,
  // Figure by figure, without units: 12 is "一二", not "十二".
  ideographDigital: (count) => String(count).replaceAll(/\d/g, (digit) => DIGITS[Number(digit)]!),
  // Starts again after ten, so 11 is "甲" like 1. Zero finds no sign and stays a figure.
  ideographTraditional: (count) => STEMS[(count - 1) % 10] ?? String(count),
  ideographZodiac: (count) => BRANCHES[(count - 1) % 12] ?? String(count),
  decimalEnclosedCircle: circled,
  decimalEnclosedCircleChinese: circled,
  decimalZero: (count) => String(count).padStart(2, '0'),
  // An empty text is an answer, too: `??` in `countIn` doesn't replace it with figures.
  none: () => '',
}

/** Formats have the names that text documents give them; unknown ones count in figures. */
export const countIn = (format: string, count: number): string => FORMATS[format]?.(count) ?? String(count)
