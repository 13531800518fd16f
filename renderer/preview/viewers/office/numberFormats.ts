/** What the formats of numbers say, in all office files. */

export const QUOTED = /"[^"]*"|[\\!]./g

/** Older offices on the Mac count days from 1904, and say so in the file: their numbers are smaller by so much. */
export const DAYS_BEFORE_1904 = 1462

/** Whether a format writes days, and not only times or durations. */
export const writesDays = (format: string): boolean =>
  /[yd]|m{3}|a{3}/i.test(format.replaceAll(QUOTED, '').replaceAll(/\[[^\]]*\]/g, ''))

/** Formats may have a part of their own for figures below zero, or above a limit. */
export function sectionFor(format: string, value: number): { section: string; isBelowZero: boolean } {
  const bare = format.replaceAll(QUOTED, ({ length }) => '_'.repeat(length))
  const ends = [...bare.matchAll(/;|$/g)].map(({ index }) => index)
  const sections = ends.map((end, index) => format.slice(index ? ends[index - 1]! + 1 : 0, end))
  const limits = sections.map((section) => /\[([<>=]+)(-?[\d.]+)\]/.exec(section))
  if (limits.some(Boolean)) {
    const found = limits.findIndex((limit) => !limit || isWithin(value, limit[1]!, Number(limit[2])))
    return { section: sections.at(found)!, isBelowZero: false }
  }
  const isBelowZero = value < 0 && sections.length > 1
  return { section: sections[isBelowZero ? 1 : value === 0 && sections.length > 2 ? 2 : 0]!, isBelowZero }
}

const isWithin = (value: number, sign: string, limit: number): boolean =>
  value === limit ? sign.includes('=') : sign.includes(value > limit ? '>' : '<')

/** What is no figure, and figures with their decimals: behind a real point, or behind one that is only a sign. */
const FIGURES = /\[[^\]]*\]|"(?!\.")[^"]*"|[\\!][^.]|([#0?,]*[#0?])(?:(?:[\\!]\.|"\.")(0+)|(\.[#0?]+)?)(,*)/g

/**
 * Commas behind the figures count in thousands. With a point that is only a sign they make ten thousands: "0\.0," writes 1.2
 * for 12345.
 */
export function scaleFigure(format: string, figure: number): { format: string; figure: number } {
  let scaled = figure
  const plain = format.replaceAll(
    FIGURES,
    (whole: string, before?: string, digits?: string, decimals = '', thousands = '') => {
      if (before === undefined) return whole
      scaled /= 10 ** ((digits?.length ?? 0) + 3 * thousands.length)
      return before + (digits ? `.${digits}` : decimals)
    },
  )
  return { format: plain, figure: scaled }
}
