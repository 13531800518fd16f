/** Pieces of Markdown that are the same whatever they are written from. */

const longestRun = (text: string): number => Math.max(0, ...[...text.matchAll(/`+/g)].map(([run]) => run.length))

export function fenced(code: string, language = ''): string {
  const fence = '`'.repeat(Math.max(3, longestRun(code) + 1))
  return `${fence}${language}\n${code}\n${fence}`
}

export function inTicks(code: string): string {
  const ticks = '`'.repeat(longestRun(code) + 1)
  const space = /^`|`$|^ .* $/.test(code) ? ' ' : ''
  return `${ticks}${space}${code}${space}${ticks}`
}

export const quoted = (text: string): string => text.replace(/^(?=[^\n])/gm, '> ').replace(/^$/gm, '>')

/** The first row is the head. */
export function tableText(rows: readonly (readonly string[])[]): string {
  const line = (cells: readonly string[]): string => `| ${cells.join(' | ')} |`
  const [head, ...body] = rows.map((cells) =>
    cells.map((cell) =>
      cell
        .trim()
        .replaceAll('|', '\\|')
        .replace(/\s*\n\s*/g, '<br>'),
    ),
  )
  return head ? [head, head.map(() => '---'), ...body].map(line).join('\n') : ''
}
