import type { Token } from 'markdown-it'

/** A part of a text that stands by itself: a paragraph, a list, a table … */
export interface BlockRange {
  tokens: Token[]
  firstLine: number
  /** The line behind it. */
  endLine: number
  /** What its look depends on beyond its own lines. */
  state?: string
}

/** The tokens of every outermost block. */
export function splitText(tokens: readonly Token[]): BlockRange[] {
  const ranges: BlockRange[] = []
  for (const token of tokens) {
    if (token.level === 0 && token.nesting >= 0) {
      const [firstLine, endLine] = token.map ?? [0, 0]
      ranges.push({ tokens: [], firstLine, endLine })
    }
    ranges.at(-1)?.tokens.push(token)
  }
  return ranges
}

/** Whether a block has certainly begun, in a text whose last line may still grow. */
function hasBegun({ tokens: [first], firstLine, endLine }: BlockRange, lastLine: number): boolean {
  if (first?.type === 'table_open') return firstLine + 1 < lastLine // told by its second line
  if (first?.type === 'math_block') return endLine <= lastLine // only text behind its end makes it a paragraph
  return firstLine < lastLine
}

/** The title of a link target may stand on the next lines; until it ends it is a paragraph. */
const mayBeTitle = (range: BlockRange, before: BlockRange | undefined): boolean =>
  before?.tokens[0]?.type === 'reference_definition' && before.endLine === range.firstLine

/**
 * How many of the blocks no further text can change: a block is finished once the next one has certainly begun.
 * @param awaiting the first line where something begins whose end may still come
 */
export function countSettled(ranges: readonly BlockRange[], lastLine: number, awaiting: number): number {
  let settled = 0
  for (const [index, range] of ranges.entries()) {
    if (hasBegun(range, lastLine) && !mayBeTitle(range, ranges[index - 1])) settled = index
    if (range.endLine > awaiting) break
  }
  return settled
}
