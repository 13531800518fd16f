import type { Env } from 'markdown-it'
import { readBlocks } from '../text/markdown'
import { firstAwaiting, markGrowing } from '../text/openEnds'
import { rememberTables } from '../text/posterTable'
import { environment, type TextRules } from '../text/rules'
import { calmEnding } from '../text/unfinished'
import { joinHtml, toBlocks, type Block } from './blocks'
import type { LinkTargets } from './LinkTargets'
import { countSettled, splitText, type BlockRange } from './splitText'
import { markUnusedTargets } from './unusedTargets'

/** So many characters are read at once; longer texts are read in steps. */
const STEP = 6000

/** As the parser reads them: it replaces the same characters. */
const withPlainLineEnds = (text: string): string =>
  /[\r\0]/.test(text) ? text.replace(/\r\n?/g, '\n').replaceAll('\0', '\ufffd') : text

/** The targets that stand in some blocks, above a line. */
function targetsIn(ranges: readonly BlockRange[], { references = {} }: Env, endLine = Infinity): LinkTargets {
  const targets: LinkTargets = {}
  for (const { type, meta, map } of ranges.flatMap(({ tokens }) => tokens)) {
    const label: unknown = type === 'reference_definition' ? meta?.label : undefined
    const target = typeof label === 'string' ? references[label] : undefined
    if (target && (map?.[1] ?? 0) <= endLine) targets[String(label)] = target
  }
  return targets
}

/**
 * A text that grows at its end, as blocks. What nothing can change any more is read once; when more text comes, only the
 * last blocks are read again.
 */
export class GrowingText {
  blocks: readonly Block[] = []
  /** Where links lead whose address stands elsewhere in the text. */
  targets: LinkTargets = {}
  private text = ''
  private complete = false
  private settled: Block[] = []
  private settledLength = 0
  /** The labels of links in what is settled. */
  private asked = new Set<string>()
  private step = STEP
  private env: Env

  constructor(private readonly rules: TextRules) {
    this.env = environment(rules)
  }

  set(newText: string, complete: boolean): void {
    const text = withPlainLineEnds(complete ? newText : newText.replace(/\r$/, '')) // half a line end may have come
    // while text arrives, comparing all of it every time would take longer than reading what is new
    const from = complete ? 0 : Math.max(0, this.settledLength - 500)
    const goesOn = text.slice(from, this.settledLength) === this.text.slice(from, this.settledLength)
    // what was complete has its last block settled as well, which more text could change
    if (!goesOn || this.complete) this.begin()
    this.text = text
    this.complete = complete
  }

  private begin(): void {
    Object.assign(this, { settled: [], settledLength: 0, asked: new Set(), env: environment(this.rules) })
  }

  /** Reads the next part of the text. Answers whether some is left. */
  read(): boolean {
    const end = this.settledLength + this.step
    const reachesEnd = end >= this.text.length
    const isWhole = reachesEnd && this.complete
    const source = this.text.slice(this.settledLength, reachesEnd ? undefined : end)
    const lines = source.split('\n')
    const env: Env = { ...this.env, references: { ...this.env.references } }
    if (!isWhole) markGrowing(env)
    const ranges = splitText(readBlocks(source, env))

    const certain = isWhole ? ranges.length : countSettled(ranges, lines.length - 1, firstAwaiting(env))
    const growingText = isWhole ? '' : lines.slice(ranges[certain]?.firstLine ?? 0).join('\n')
    this.settle(ranges.slice(0, certain), lines, env)
    this.settledLength += source.length - growingText.length
    this.step = certain > 0 ? STEP : this.step * 2 // one block may be longer than a step

    const late = ranges.slice(certain)
    if (!this.rules.isFile) markUnusedTargets(late, new Set(this.asked))
    const growing = toBlocks(late, lines)
    const last = growing.at(-1)
    if (last && calmEnding(last.tokens, lines.at(-1) ?? '')) last.key += '\0'
    this.blocks = joinHtml([...this.settled, ...growing])
    const lateTargets = targetsIn(late, env, lines.length - 1)
    const settledTargets = this.env.references ?? {}
    this.targets = Object.keys(lateTargets).length > 0 ? { ...lateTargets, ...settledTargets } : settledTargets
    return !reachesEnd
  }

  private settle(ranges: readonly BlockRange[], lines: readonly string[], env: Env): void {
    if (!this.rules.isFile) markUnusedTargets(ranges, this.asked)
    const targets = targetsIn(ranges, env)
    if (Object.keys(targets).length > 0) this.env.references = { ...targets, ...this.env.references }
    rememberTables(
      this.env,
      ranges.flatMap(({ tokens }) => tokens),
    )
    for (const block of toBlocks(ranges, lines)) this.settled.push(block)
  }
}
