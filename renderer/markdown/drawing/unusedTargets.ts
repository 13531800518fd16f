import type { Token } from 'markdown-it'
import { normalizeLabel } from '../text/markdown'
import type { BlockRange } from './splitText'

const CODE = /`[^`]*`/g
/** "[label]", but neither "[text](address)" nor the beginning of "[label]: text". */
const LABEL = /(^)?\[([^[\]]{1,999})\](?!\()(:?)/gm

function* labelsIn({ type, content }: Token): Generator<string> {
  if (type !== 'inline' || !content.includes('[')) return
  for (const [, lineStart, label = '', colon] of content.replace(CODE, '').matchAll(LABEL))
    if (lineStart === undefined || !colon) yield normalizeLabel(label)
}

/**
 * Marks the link targets that no link further up has used: these lines are shown, since they may be meant to be read.
 * @param asked the labels of all links further up, which grow by those in these blocks
 */
export function markUnusedTargets(ranges: readonly BlockRange[], asked: Set<string>): void {
  for (const range of ranges)
    for (const token of range.tokens) {
      for (const label of labelsIn(token)) asked.add(label)
      if (token.type !== 'reference_definition' || !token.meta) continue
      const isUnused = !asked.has(String(token.meta.label))
      token.meta.isUnused = isUnused
      range.state = `${range.state ?? ''}${isUnused}`
    }
}
