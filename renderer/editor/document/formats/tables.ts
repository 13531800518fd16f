import { CODE_SPAN } from './inlineToHtml'

const BAR = /(?<!\\)\|/g
const BAR_OUTSIDE_CODE = new RegExp(`${CODE_SPAN}|${BAR.source}`, 'g')

function cellsOf(line: string, bar = BAR): string[] {
  const row = line.trim().replace(/^\||(?<!\\)\|$/g, '')
  const ends = [...row.matchAll(bar)].filter(([found]) => found === '|').map(({ index }) => index)
  return [-1, ...ends].map((last, at) =>
    row
      .slice(last + 1, ends[at])
      .trim()
      .replaceAll('\\|', '|'),
  )
}

const isSeparator = (line = ''): boolean =>
  line.includes('|') && !/^\s*- /.test(line) && cellsOf(line).every((cell) => /^:?-+:?$/.test(cell))

const isFramed = (line = ''): boolean => /^\|.*\|$/.test(line.trim())

export function isMarkdownTableRow(line: string): boolean {
  const row = line.trim()
  if (row.split('|').length < 3 || /^(?:[-*+]|\d+\.)\s/.test(row)) return false
  return row.startsWith('|') || row.endsWith('|')
}

/** A head with its separator, or two rows between bars. One line alone may be anything: "|x| = 3". */
export const beginsTable = (line: string, next: string | undefined): boolean =>
  line.includes('|') && (isSeparator(next) || (isFramed(line) && isFramed(next)))

/** Only the second row can be the separator: further down, dashes are what the cells say. */
export function tableToHtml(rows: readonly string[], inline: (text: string) => string): string {
  const width = cellsOf(rows[1]!).length
  const [head = [], ...body] = rows
    .filter((row, at) => at !== 1 || !isSeparator(row))
    .map((row) => {
      const cells = cellsOf(row)
      // a bar in code is often written without its backslash
      return cells.length > width ? cellsOf(row, BAR_OUTSIDE_CODE) : cells
    })
  const row = (tag: string, cells: readonly string[]): string =>
    `<tr>${cells.map((cell) => `<${tag}>${inline(cell)}</${tag}>`).join('')}</tr>`
  const bodyHtml = body.length > 0 ? `<tbody>${body.map((cells) => row('td', cells)).join('')}</tbody>` : ''
  return `<table class="prosemirror-table"><thead>${row('th', head)}</thead>${bodyHtml}</table>`
}
