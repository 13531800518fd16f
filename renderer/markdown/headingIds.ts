const DIGITS: Record<string, number> = { 零: 0, 一: 1, 二: 2, 三: 3, 四: 4, 五: 5, 六: 6, 七: 7, 八: 8, 九: 9 }
const UNITS: Record<string, number> = { 十: 10, 百: 100, 千: 1000, 万: 10_000 }

/** The number of a chapter written in Chinese numerals; 1 for a text without any. */
export function parseChineseNumeral(text: string): number {
  const single = DIGITS[text] ?? UNITS[text]
  if (single !== undefined) return single
  if (text.startsWith('十')) return 10 + parseChineseNumeral(text.slice(1))
  let [total, digit, multiplier] = [0, 0, 1]
  for (const [index, character] of text.split('').entries()) {
    const unit = UNITS[character]
    if (unit) {
      total += (digit || 1) * unit
      digit = 0
      multiplier = unit / 10
    } else if (character in DIGITS) {
      digit = DIGITS[character] ?? 0
      if (index === text.length - 1) total += digit * multiplier
    }
  }
  return total || 1
}

/**
 * The id of a chapter's heading, the same in the outline of a report and in its text.
 * @param position taken when the title begins without a number
 */
export function getHeadingId(title: string, position = 0): string {
  const [dotted] = /^\d+(?:\.\d+)*/.exec(title) ?? []
  const [numeral] = /^[一二三四五六七八九十百千万]+/.exec(title) ?? []
  const number = dotted ? dotted.replaceAll('.', '') : numeral ? parseChineseNumeral(numeral) : position
  return `heading-${number}-${title.slice(-2)}`
}

/** Lets the outline of a report scroll to its chapters. */
export function assignHeadingIds(headings: Iterable<Element>): void {
  for (const [position, heading] of [...headings].entries()) heading.id = getHeadingId(heading.textContent, position)
}
