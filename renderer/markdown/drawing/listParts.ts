import type { Token } from 'markdown-it'
import type { BlockRange } from './splitText'

/** So many items are drawn together. */
const ITEMS = 20

/** The opening of a list that goes on with this item. */
function continued(open: Token, item: Token | undefined): Token {
  const token = Object.create(open) as Token // all but the attributes is as in the first part
  const digits = open.attrGet('data-digits')
  token.attrs = [['data-continues', 'true']]
  if (digits) token.attrs.unshift(['data-digits', digits])
  if (open.tag === 'ol') token.attrs.unshift(['start', Number(item?.info)])
  return token
}

/** A long list as several, so that a new item costs no more than in a short one. Other blocks stay whole. */
export function listParts(range: BlockRange): BlockRange[] {
  const { tokens } = range
  const [open, close] = [tokens[0], tokens.at(-1)]
  const items = tokens.flatMap(({ type, level }, index) => (type === 'list_item_open' && level === 1 ? [index] : []))
  if (!open || !close || items.length <= ITEMS || !open.type.endsWith('list_open')) return [range]

  // an empty line anywhere between the items sets all of them apart
  const isTight = tokens.find(({ type, level }) => type === 'paragraph_open' && level === 2)?.hidden
  const parts: BlockRange[] = []
  for (let first = 0; first < items.length; first += ITEMS) {
    const inside = tokens.slice(items[first], items[first + ITEMS] ?? -1)
    const [firstLine] = inside[0]?.map ?? [range.firstLine]
    const endLine = tokens[items[first + ITEMS] ?? -1]?.map?.[0] ?? range.endLine
    const opening = first === 0 ? open : continued(open, inside[0])
    // numbers and their width depend on the whole list
    const last = tokens[items[Math.min(first + ITEMS, items.length) - 1] ?? 0]
    const state = [range.state, isTight, first, last?.info, open.attrGet('data-digits')].join()
    parts.push({ tokens: [opening, ...inside, close], firstLine, endLine, state })
  }
  return parts
}
