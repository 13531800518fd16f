import type { Token } from 'markdown-it'
import { countOpen } from './htmlTags'
import { listParts } from './listParts'
import type { BlockRange } from './splitText'

/** A part of an answer that is drawn by itself. */
export interface Block {
  /** Blocks with equal keys look the same, but for the targets of their links. */
  key: string
  source: string
  tokens: Token[]
  /** How many HTML elements it leaves open; negative when it closes earlier ones. */
  open: number
}

/** @param lines all lines of the text that the ranges were found in */
export const toBlocks = (ranges: readonly BlockRange[], lines: readonly string[]): Block[] =>
  ranges.flatMap(listParts).map(({ tokens, firstLine, endLine, state = '' }) => {
    const source = lines.slice(firstLine, endLine).join('\n') + (endLine < lines.length ? '\n' : '')
    const open = tokens[0]?.type === 'html_block' ? countOpen(tokens[0].content) : 0
    return { key: `${source}\0${state}`, source, tokens, open }
  })

/** What was joined before, by its first block. */
const joined = new WeakMap<Block, { parts: readonly Block[]; whole: Block }>()

function join(parts: readonly Block[]): Block {
  const [first] = parts
  const before = first && joined.get(first)
  if (before?.parts.length === parts.length && before.parts.at(-1) === parts.at(-1)) return before.whole
  const whole = {
    key: parts.map(({ key }) => key).join('\0'),
    source: parts.map(({ source }) => source).join('\n'),
    tokens: parts.flatMap(({ tokens }) => tokens),
    open: 0,
  }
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
