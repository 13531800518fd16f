/*
 * Writes a figure by a format code. The section that suits the figure is chosen and scaled first,
 * then written as a date if it has letters for year, month or day, plainly if it has no place for
 * digits, and otherwise with its decimals and grouping.
 */
import { scaleFigure, sectionFor } from '../office/numberFormats'

const DAY = 24 * 60 * 60 * 1000
/** Days are counted from here. */
const FIRST_DAY = Date.UTC(1899, 11, 30)
/** Browsers refuse to write a hundred. */
const MOST_DECIMALS = 30

/** Writes a figure as charts need it: thousands, decimals, percent, currencies and days. */
export function formatFigure(value: number | string, format: string): string {
  // An empty text would otherwise count as 0.
  if (Number.isNaN(Number(value)) || value === '') return String(value)
  const { section, isBelowZero } = sectionFor(format, Number(value))
  const scaled = scaleFigure(section, isBelowZero ? -Number(value) : Number(value))
  const { figure } = scaled
  const first = scaled.format.replaceAll(/\[[^\]]*\]|_.|\*./g, '')
  // Letters and digits in quotes are words, and must not decide whether this is a date or a
  // number.
  const bare = first.replaceAll(/"[^"]*"|\\./g, '')
  if (/[ymd]/i.test(bare) && !/general/i.test(bare)) {
    const date = new Date(FIRST_DAY + figure * DAY)
    const parts: Record<string, number> = { y: date.getUTCFullYear(), m: date.getUTCMonth() + 1, d: date.getUTCDate() }
    const written = first.replaceAll(
      /"([^"]*)"|\\(.)|(y+|m+|d+)|[hs:]+/gi,
      (_whole, quoted, escaped, part?: string) => {
        if (!part) return quoted ?? escaped ?? ''
        const text = String(parts[part[0]!.toLowerCase()])
        // "yy" writes 2025 as 25, and "mm" writes March as 03.
        return part.length === 2 ? text.slice(-2).padStart(2, '0') : text
      },
    )
    return written.trim()
  }
  // Ten digits hide the traces of binary fractions: 0.1 + 0.2 is written as 0.3.
  if (!/[0#]/.test(bare)) return String(Number(figure.toPrecision(10)))
  const decimals = Math.min(MOST_DECIMALS, /\.([0#]+)/.exec(bare)?.[1]?.length ?? 0)
  const number = (bare.includes('%') ? figure * 100 : figure).toLocaleString('en-US', {
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
    useGrouping: bare.includes(','),
  })
  const written = first.replaceAll(/"([^"]*)"|\\(.)/g, '$1$2').replace(/[#0][#0,.?]*/, () => number.replace('-', ''))
  // The sign goes before the whole text, ahead of any words or currency in front of the digits.
  return number.startsWith('-') ? `-${written}` : written
}
