/** Pieces of Markdown that are the same whatever they are written from. */

const longestRun = (text: string): number =>
  [...text.matchAll(/`+/g)].reduce((most, [run]) => Math.max(most, run.length), 0)

export function fenced(code: string, language = ''): string {
  const fence = '`'.repeat(Math.max(3, longestRun(code) + 1))
  return `${fence}${language}\n${code}\n${fence}`
}

export function inTicks(code: string): string {
  const ticks = '`'.repeat(longestRun(code) + 1)
  const space = /^`|`$|^ .* $/.test(code) ? ' ' : ''
  return `${ticks}${space}${code}${space}${ticks}`
}

/** A cell has no room for a fence. */
export const linesInTicks = (code: string): string => code.replace(/\S.*/g, inTicks)

/** The lines of a text as one, for a heading or a cell. */
export const oneLine = (text: string): string =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean)
    .join('<br>')

export const headingText = (level: number, text: string): string =>
  text.trim() && `${'#'.repeat(level)} ${oneLine(text)}`

export const quoted = (text: string): string => text.replace(/^(?=[^\n])/gm, '> ').replace(/^$/gm, '>')

/** Stands between two lists that others would read as one. */
export const SEAM = '<!-- -->'

const isCounted = (block: string): boolean => /^\d+\. /.test(block)

/** Elsewhere a numbered list counts on from the one before, whatever number it begins with. */
const jumps = (before: string, block: string): boolean =>
  isCounted(before) && isCounted(block) && Number(before.match(/^\d+(?=\. )/gm)!.at(-1)) + 1 !== Number.parseInt(block)

const withSeams = (blocks: readonly string[]): string[] =>
  blocks.flatMap((block, index) => (index > 0 && jumps(blocks[index - 1]!, block) ? [SEAM, block] : block))

export const joinBlocks = (blocks: readonly string[]): string => withSeams(blocks).join('\n\n')

export interface TableCell {
  text: string
  colspan: number
  rowspan: number
}

/** The first row is the head. Markdown has no merged cells: empty ones keep their places. */
export function tableText(rows: readonly (readonly TableCell[])[]): string {
  const grid: string[][] = rows.map(() => [])
  for (const [at, cells] of rows.entries())
    for (const { text, colspan, rowspan } of cells) {
      let column = 0
      while (grid[at]![column] !== undefined) column++
      for (const row of grid.slice(at, at + rowspan))
        for (let index = column; index < column + colspan; index++) row[index] = ''
      grid[at]![column] = oneLine(text).replaceAll('|', '\\|')
    }
  const width = Math.max(0, ...grid.map(({ length }) => length))
  const line = (cells: readonly string[]): string =>
    `| ${Array.from({ length: width }, (_, index) => cells[index] ?? '').join(' | ')} |`
  const [head, ...body] = grid
  return head && width > 0 ? [line(head), line(Array<string>(width).fill('---')), ...body.map(line)].join('\n') : ''
}

/**
 * What follows an item's first line is indented under its text: with less, other programs take it out of the list.
 * @param items the blocks of each, the first of which is its paragraph, be it empty
 * @param first the mark of a bullet list, or the first number
 * @param indents by how many levels each item is indented. Numbered ones would be counted anew, and stay beside the others.
 */
export function listText(
  items: readonly (readonly string[])[],
  first: string | number,
  indents: readonly number[],
): string {
  let level = 0
  const breakBefore = (block: string, isFirst: boolean): string => {
    // in an empty item: a blank line would end it, and a picture makes its line
    if (isFirst) return block.startsWith('![') ? '' : '\n'
    // a list that begins with another number can't follow at once
    return /^(?:[-*+] |1\. |```)/.test(block) ? '\n' : '\n\n'
  }
  return items
    .map(([text = '', ...blocks], index) => {
      const mark = typeof first === 'number' ? `${first + index}.` : first
      level = typeof first === 'number' || index === 0 ? 0 : Math.min(level + 1, indents[index]!)
      const space = '  '.repeat(level)
      const under = withSeams(blocks.filter(Boolean))
      const rest = under.map((block, place) => breakBefore(block, !text && place === 0) + block)
      return `${space}${mark} ${text}${rest.join('')}`.replace(
        /\n(?=[^\n])/g,
        `\n${space}${' '.repeat(mark.length + 1)}`,
      )
    })
    .join('\n')
}
