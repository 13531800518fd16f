import type { Token } from 'markdown-it'

/** A part of a text that is drawn by itself: a paragraph, a list, a table … */
export interface BlockRange {
  tokens: Token[]
  firstLine: number
  /** The line behind it. */
  endLine: number
  /** What its look depends on beyond its own lines. */
  state?: string
}

/** The tokens of every outermost block. */
function outermost(tokens: readonly Token[]): BlockRange[] {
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

const TAG = /<(\/?)([a-z][\w-]*)(?:"[^"]*"|'[^']*'|[^'">])*?(\/?)>/gi
const NEEDS_NO_END = /^(?:area|base|br|col|embed|hr|img|input|link|meta|source|track|wbr|p|li|t[dhr]|d[td]|option)$/i

/** How many elements the block's HTML leaves open; negative when it closes earlier ones. */
function openElements({ tokens: [token] }: BlockRange): number {
  if (token?.type !== 'html_block') return 0
  let open = 0
  for (const [, end, name = '', empty] of token.content.matchAll(TAG))
    if (!empty && !NEEDS_NO_END.test(name)) open += end ? -1 : 1
  return open
}

/**
 * Joins the blocks between an HTML tag and its end, such as Markdown inside `<details>`. Answers also the first block
 * whose end hasn't come.
 */
function joinHtml(ranges: readonly BlockRange[]): { joined: BlockRange[]; firstOpen: number } {
  const joined: BlockRange[] = []
  const opened = ranges.map(openElements)
  let firstOpen = Infinity
  for (let at = 0; at < ranges.length; at++) {
    let last = at
    if ((opened[at] ?? 0) > 0) {
      let open = opened[at] ?? 0
      while (open > 0 && ++last < ranges.length) open += opened[last] ?? 0
      if (open > 0) {
        firstOpen = Math.min(firstOpen, joined.length)
        last = at
      }
    }
    const group = ranges.slice(at, last + 1)
    const [first] = group
    if (first)
      joined.push({ ...first, tokens: group.flatMap(({ tokens }) => tokens), endLine: group.at(-1)?.endLine ?? 0 })
    at = last
  }
  return { joined, firstOpen }
}

/** The beginning of a display formula that may take in the next blocks once its end comes. */
const OPEN_FORMULA = /^\s*(?:\\\[(?![^]*\\\])|\$\$(?![^]*\$\$))/m
const isOpenFormula = ({ tokens }: BlockRange): boolean =>
  tokens[0]?.type === 'paragraph_open' && OPEN_FORMULA.test(tokens[1]?.content ?? '')

/** Blocks told by their later lines. */
const TOLD_LATE = /^(?:table|math)/

/**
 * Splits a text that may still grow in its last line.
 * @returns `settled`: so many blocks can't change any more
 */
export function splitText(tokens: readonly Token[], lastLine: number): { ranges: BlockRange[]; settled: number } {
  const { joined: ranges, firstOpen } = joinHtml(outermost(tokens))
  let settled = 0
  for (const [index, range] of ranges.entries()) {
    // a block is finished once the next one has certainly begun
    const late = TOLD_LATE.test(range.tokens[0]?.type ?? '')
    if (late ? range.endLine <= lastLine : range.firstLine < lastLine) settled = index
    if (index === firstOpen || isOpenFormula(range)) break
  }
  return { ranges, settled }
}
