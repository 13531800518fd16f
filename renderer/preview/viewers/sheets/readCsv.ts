import type { CellObject, WorkBook } from '@e965/xlsx'

/** As many letters as a cell of a workbook can have. */
const MOST_LETTERS = 32_767
const SEPARATORS = [',', ';', '\t', '|']

/** The sign that the first line has most of, outside of quotes. */
function separatorOf(text: string): string {
  const end = text.indexOf('\n')
  const line = text.slice(0, end < 0 ? 10_000 : Math.min(end, 10_000)).replaceAll(/"[^"]*"/g, '')
  const counts = SEPARATORS.map((sign) => line.split(sign).length)
  return SEPARATORS[counts.indexOf(Math.max(...counts))]!
}

/** Where a quoted text ends. A quotation mark without its partner is a letter like any other. */
function endOfQuoted(text: string, from: number, separator: string): number | undefined {
  for (let at = text.indexOf('"', from + 1); at >= 0 && at - from <= MOST_LETTERS; at = text.indexOf('"', at + 1)) {
    const next = text[at + 1]
    // two of them are one in the text
    if (next === '"') at++
    else return next === undefined || [separator, '\n', '\r'].includes(next) ? at : undefined
  }
  return undefined
}

/** Texts stay as they were written: numbers, dates and formulas, too. @param mostRows further ones are only counted */
export function readCsv(text: string, mostRows: number): WorkBook {
  const separator = text.startsWith('sep=') ? (text[4] ?? ',') : separatorOf(text)
  const rows: CellObject[][] = []
  let at = text.startsWith('sep=') ? text.indexOf('\n') + 1 || text.length : 0
  while (at < text.length && rows.length < mostRows) {
    const row: CellObject[] = []
    for (let column = 0; ; column++) {
      const quoteEnd = text[at] === '"' ? endOfQuoted(text, at, separator) : undefined
      let end = quoteEnd === undefined ? at : quoteEnd + 1
      while (end < text.length && text[end] !== separator && text[end] !== '\n') end++
      const value = quoteEnd === undefined ? text.slice(at, end) : text.slice(at + 1, quoteEnd).replaceAll('""', '"')
      const shown = value.replace(/\r$/, '').slice(0, MOST_LETTERS)
      if (shown) row[column] = { t: 's', v: shown, w: shown }
      at = end + 1
      if (text[end] !== separator) break
    }
    rows.push(row)
  }
  let count = rows.length
  for (; at < text.length; count++) at = text.indexOf('\n', at) + 1 || text.length
  const sheet = { '!data': rows, '!fullref': `A1:A${Math.max(1, count)}` }
  return { SheetNames: ['Sheet1'], Sheets: { Sheet1: sheet } } as unknown as WorkBook
}
