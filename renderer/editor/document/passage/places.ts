import type { Node } from '@tiptap/pm/model'
import { isFile } from '../files/fileOnWay'

export interface Range {
  from: number
  to: number
}

/** One line of a passage: of a paragraph, a heading or an item. Code counts as one, however many lines it has. */
export interface Place extends Range {
  text: string
  /** Places with the same number have no picture, rule, table or code between them. */
  section: number
}

const LINES = /\S(?:.*\S)?/g
const ALL_LINES = /\S(?:[^]*\S)?/g

/**
 * The text that a range means, without the blanks and line ends around it. Tables and code count only when the range has
 * no other text. Null: its text lies in several cells or blocks of code, which no answer can be shared among.
 */
export function placesIn(doc: Node, { from, to }: Range): Place[] | null {
  /** By the end of the cell or the code that they lie in; 0 is the document itself. */
  const texts = new Map<number, Place[]>()
  /** Lines that stand for files count only when there is no other text at all. */
  const files = new Map<number, Place[]>()
  let enclosureEnds: number[] = []
  let section = 0
  doc.nodesBetween(from, to, (node, at) => {
    const { isolating, code } = node.type.spec
    enclosureEnds = enclosureEnds.filter((end) => end > at)
    const isEnclosed = isolating || code || isFile(node)
    if (isEnclosed) enclosureEnds.push(at + node.nodeSize)
    if (isEnclosed || node.isLeaf) section++
    if (!node.isTextblock) return true
    const start = Math.max(from, at + 1)
    // a line break takes one position, as a character does
    const selected = node.textBetween(start - at - 1, Math.min(to - at - 1, node.content.size), '', '\n')
    const enclosure = enclosureEnds.at(-1) ?? 0
    const found = isFile(node) ? files : texts
    for (const { 0: text, index } of selected.matchAll(code ? ALL_LINES : LINES)) {
      const places = found.get(enclosure) ?? []
      places.push({ from: start + index, to: start + index + text.length, text, section })
      found.set(enclosure, places)
    }
    return false
  })
  const [only = [], other] = (texts.size > 0 ? texts : files).values()
  return texts.get(0) ?? (other ? null : only)
}

export const textOf = (places: readonly Place[]): string => places.map(({ text }) => text).join('\n')

/** From the first place to the last. */
export const rangeOf = (places: readonly Range[]): Range => ({ from: places[0]!.from, to: places.at(-1)!.to })
