import type { MarkdownIt, StateBlock } from 'markdown-it'

type BlockRule = (state: StateBlock, start: number, end: number, silent: boolean) => boolean

/** Puts another rule for blocks in the place of one that the parser has, and hands it that one. */
export function changeBlockRule(markdown: MarkdownIt, name: string, change: (rule: BlockRule) => BlockRule): void {
  const { ruler } = markdown.block
  const known = ruler.__rules__[ruler.__find__(name)]
  if (!known) throw new Error(`The parser has no rule for a ${name}`)
  ruler.at(name, change(known.fn), { alt: known.alt })
}

/** A line from its first sign on. */
export const lineAt = (state: StateBlock, line: number): string =>
  state.src.slice((state.bMarks[line] ?? 0) + (state.tShift[line] ?? 0), state.eMarks[line])

/** Its first sign: enough to refuse most lines, for which the rules are asked again and again. */
export const signAt = (state: StateBlock, line: number): string =>
  state.src.charAt((state.bMarks[line] ?? 0) + (state.tShift[line] ?? 0))
