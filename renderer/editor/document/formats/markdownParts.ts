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

/** The first row is the head. */
export function tableText(rows: readonly (readonly string[])[]): string {
  const line = (cells: readonly string[]): string => `| ${cells.join(' | ')} |`
  const [head, ...body] = rows.map((cells) => cells.map((cell) => oneLine(cell).replaceAll('|', '\\|')))
  return head ? [head, head.map(() => '---'), ...body].map(line).join('\n') : ''
}

/**
 * What follows an item's first line is indented under it.
 * @param items the blocks of each, the first of which is its paragraph, be it empty
 * @param first the mark of a bullet list, or the first number
 */
export function listText(items: readonly (readonly string[])[], first: string | number): string {
  const under = (block: string): string => (/^(?:[-*+] |\d+\. |```)/.test(block) ? '\n' : '\n\n') + block
  return items
    .map(([text = '', ...blocks], index) => {
      const mark = typeof first === 'number' ? `${first + index}.` : first
      const rest = blocks.filter(Boolean).map(under).join('')
      return `${mark} ${text}${rest}`.replace(/\n(?=[^\n])/g, '\n  ')
    })
    .join('\n')
}
