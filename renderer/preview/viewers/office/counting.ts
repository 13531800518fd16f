/** How lists count. */
const DIGITS = '〇一二三四五六七八九'
const STEMS = '甲乙丙丁戊己庚辛壬癸'
const BRANCHES = '子丑寅卯辰巳午未申酉戌亥'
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

/** "二十三" */
function chinese(count: number): string {
  if (count <= 0 || count >= 1000) return String(count)
  const [hundreds, tens, ones] = [Math.floor(count / 100), Math.floor(count / 10) % 10, count % 10]
  const ten = tens === 0 ? (hundreds && ones ? '零' : '') : `${tens === 1 && !hundreds ? '' : DIGITS[tens]}十`
  return `${hundreds ? `${DIGITS[hundreds]}百` : ''}${ten}${ones ? DIGITS[ones] : ''}`
}

function roman(count: number): string {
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
  ideographDigital: (count) => String(count).replaceAll(/\d/g, (digit) => DIGITS[Number(digit)]!),
  ideographTraditional: (count) => STEMS[(count - 1) % 10] ?? String(count),
  ideographZodiac: (count) => BRANCHES[(count - 1) % 12] ?? String(count),
  decimalEnclosedCircle: circled,
  decimalEnclosedCircleChinese: circled,
  decimalZero: (count) => String(count).padStart(2, '0'),
  none: () => '',
}

/** Formats have the names that text documents give them; unknown ones count in figures. */
export const countIn = (format: string, count: number): string => FORMATS[format]?.(count) ?? String(count)
