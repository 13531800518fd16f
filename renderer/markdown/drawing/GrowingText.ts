import type { Env } from 'markdown-it'
import { markdown } from '../text/markdown'
import { rememberTables } from '../text/posterTable'
import { environment, type TextRules } from '../text/rules'
import { calmEnding } from '../text/unfinished'
import { linkTargets, toBlocks, type Block } from './blocks'
import { splitText } from './splitText'

/** So many characters are read at once; longer texts are read in steps. */
const STEP = 6000

/**
 * A text that grows at its end, as blocks. What nothing can change any more is read once; when more text comes, only the
 * last blocks are read again.
 */
export class GrowingText {
  blocks: readonly Block[] = []
  private text = ''
  private complete = false
  private settled: Block[] = []
  private settledLength = 0
  private step = STEP
  private env: Env

  constructor(private readonly rules: TextRules) {
    this.env = environment(rules)
  }

  set(text: string, complete: boolean): void {
    // while text arrives, comparing all of it every time would take longer than reading what is new
    const from = complete ? 0 : Math.max(0, this.settledLength - 500)
    const goesOn = text.slice(from, this.settledLength) === this.text.slice(from, this.settledLength)
    // what was complete has its last block settled as well, which more text could change
    if (!goesOn || this.complete) Object.assign(this, { settled: [], settledLength: 0, env: environment(this.rules) })
    this.text = text
    this.complete = complete
  }

  /** Reads the next part of the text. Answers whether some is left. */
  read(): boolean {
    const end = this.settledLength + this.step
    const reachesEnd = end >= this.text.length
    const isWhole = reachesEnd && this.complete
    const source = this.text.slice(this.settledLength, reachesEnd ? undefined : end)
    const lines = source.split('\n')
    const env: Env = { ...this.env, references: { ...this.env.references } }
    const { ranges, settled } = splitText(markdown.parse(source, env), lines.length - 1)

    const certain = isWhole ? ranges.length : settled
    const growingText = isWhole ? '' : lines.slice(ranges[settled]?.firstLine ?? 0).join('\n')
    const certainText = source.slice(0, source.length - growingText.length)
    const growing = toBlocks(ranges.slice(certain), lines, env)
    const last = growing.at(-1)
    if (last && calmEnding(markdown, last.tokens, env, lines.at(-1) ?? '')) last.key += '\0'
    this.settle(toBlocks(ranges.slice(0, certain), lines, env), certainText, env)
    this.blocks = [...this.settled, ...growing]
    this.step = certainText ? STEP : this.step * 2 // one block may be longer than a step
    return !reachesEnd
  }

  private settle(blocks: Block[], text: string, env: Env): void {
    const known = linkTargets(this.env)
    if (linkTargets(env).length > known.length) {
      markdown.parse(text, this.env) // only the targets in this part are certain
      this.linkAgain(linkTargets(this.env).filter((label) => !known.includes(label)))
    }
    rememberTables(
      this.env,
      blocks.flatMap(({ tokens }) => tokens),
    )
    this.settled.push(...blocks)
    this.settledLength += text.length
  }

  /** A link may stand before the line that tells its target. */
  private linkAgain(labels: string[]): void {
    this.settled = this.settled.map((block) => {
      const text = block.source.toUpperCase().replace(/\s+/g, ' ')
      if (!labels.some((label) => text.includes(`[${label}]`))) return block
      for (const token of block.tokens)
        if (token.type === 'inline') markdown.inline.parse(token.content, markdown, this.env, (token.children = []))
      return { ...block, key: `${block.key}\0${linkTargets(this.env).length}` }
    })
  }
}
