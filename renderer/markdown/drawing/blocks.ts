import type { Token } from 'markdown-it'
import { listParts } from './listParts'
import type { BlockRange } from './splitText'

/** A part of an answer that is drawn by itself. */
export interface Block {
  /** Blocks with equal keys look the same, but for the targets of their links. */
  key: string
  tokens: Token[]
  /** How many HTML elements it leaves open; negative when it closes earlier ones. */
  open: number
}

const TAG = /<(\/?)([a-z][\w-]*)(?:"[^"]*"|'[^']*'|[^'">])*?(\/?)>/gi
const NEEDS_NO_END = /^(?:area|base|br|col|embed|hr|img|input|link|meta|source|track|wbr|p|li|t[dhr]|d[td]|option)$/i

function openElements([token]: readonly Token[]): number {
  if (token?.type !== 'html_block') return 0
  let open = 0
  for (const [, end, name = '', empty] of token.content.matchAll(TAG))
    if (!empty && !NEEDS_NO_END.test(name)) open += end ? -1 : 1
  return open
}

/** @param lines all lines of the text that the ranges were found in */
export const toBlocks = (ranges: readonly BlockRange[], lines: readonly string[]): Block[] =>
  ranges.flatMap(listParts).map(({ tokens, firstLine, endLine, state = '' }) => ({
    key: `${lines.slice(firstLine, endLine).join('\n')}${endLine < lines.length ? '\n' : ''}\0${state}`,
    tokens,
    open: openElements(tokens),
  }))

/** What was joined before, by its first block. */
const joined = new WeakMap<Block, { parts: readonly Block[]; whole: Block }>()

function join(parts: readonly Block[]): Block {
  const [first] = parts
  const before = first && joined.get(first)
  if (before?.parts.length === parts.length && before.parts.at(-1) === parts.at(-1)) return before.whole
  const whole = { key: parts.map(({ key }) => key).join('\0'), tokens: parts.flatMap(({ tokens }) => tokens), open: 0 }
  if (first) joined.set(first, { parts, whole })
  return whole
}

/** Joins the blocks between an HTML tag and its end, such as Markdown inside `<details>`. */
export function joinHtml(blocks: readonly Block[]): readonly Block[] {
  const ends = new Map<number, number>()
  const waiting: { index: number; depth: number }[] = []
  let depth = 0
  for (const [index, { open }] of blocks.entries()) {
    if (open === 0) continue
    if (open > 0) waiting.push({ index, depth })
    depth += open
    for (let last = waiting.at(-1); last && depth <= last.depth; last = waiting.at(-1)) {
      ends.set(last.index, index)
      waiting.pop()
    }
  }
  if (ends.size === 0) return blocks
  const whole: Block[] = []
  for (let index = 0; index < blocks.length; index++) {
    const end = ends.get(index) ?? index
    const block = blocks[index]
    if (block) whole.push(end > index ? join(blocks.slice(index, end + 1)) : block)
    index = end
  }
  return whole
}
