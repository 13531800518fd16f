import type { Env, Token } from 'markdown-it'
import { markdown } from '../text/markdown'
import { rememberTables } from '../text/posterTable'
import { environment, type TextRules } from '../text/rules'
import { calmEnding } from '../text/unfinished'
import { splitText } from './blocks'

export interface Block {
  /** Blocks with equal keys look the same. */
  key: string
  source: string
  tokens: Token[]
  env: Env
}

/** The labels of the link targets known so far. */
const targets = (env: Env): string[] => Object.keys(env.references ?? {})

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
    if (text.slice(from, this.settledLength) !== this.text.slice(from, this.settledLength))
      Object.assign(this, { settled: [], settledLength: 0, env: environment(this.rules) })
    this.text = text
    this.complete = complete
  }

  /** Reads the next part of the text. Answers whether some is left. */
  read(): boolean {
    const start = this.settledLength
    const reachesEnd = start + this.step >= this.text.length
    const isWhole = reachesEnd && this.complete
    const source = this.text.slice(start, reachesEnd ? undefined : start + this.step)
    const lines = source.split('\n')
    const env: Env = { ...this.env, references: { ...this.env.references } }
    const { ranges, settled } = splitText(markdown.parse(source, env), lines.length - 1)
    const blocks = ranges.map(({ tokens, firstLine, endLine }): Block => {
      const text = lines.slice(firstLine, endLine).join('\n') + (endLine < lines.length ? '\n' : '')
      return { key: text.includes('[') ? `${text}\0${targets(env).length}` : text, source: text, tokens, env }
    })

    const certain = isWhole ? blocks.length : settled
    const certainText = isWhole
      ? source
      : lines
          .slice(0, ranges[settled]?.firstLine ?? 0)
          .map((line) => `${line}\n`)
          .join('')
    this.settle(blocks.slice(0, certain), certainText, env)
    this.step = certainText ? STEP : this.step * 2 // one block may be longer than a step
    const growing = blocks.slice(certain)
    const last = growing.at(-1)
    if (last && !isWhole && calmEnding(markdown, last.tokens, env, lines.at(-1) ?? '')) last.key += '\0'
    this.blocks = [...this.settled, ...growing]
    return !reachesEnd
  }

  private settle(blocks: Block[], text: string, env: Env): void {
    if (!text) return
    const known = targets(this.env)
    if (targets(env).length > known.length) {
      markdown.parse(text, this.env) // only the targets in this part are certain
      this.linkAgain(targets(this.env).filter((label) => !known.includes(label)))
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
      return { ...block, key: `${block.source}\0${targets(this.env).length}` }
    })
  }
}
