/*
 * Works out the mark before each list paragraph, such as a number or a bullet. The constructor
 * resolves each list to its levels, its own starts and the key under which it counts; `next` then
 * moves the count for that key on and fills it into the level's pattern. As the counts stay
 * between calls, `next` must be called once for each list paragraph, in document order.
 */
import { countIn } from '../office/counting'
import { drawableBullet } from '../office/symbols'
import { childrenOf, descend, type XmlNode } from '../office/xml'
import { attributeOf, isSet, type Styles } from './properties'

export interface ListMark {
  text: string
  /** Properties of the paragraph and of the mark's letters. */
  paragraph?: XmlNode
  letters?: XmlNode
  /** What follows the mark. */
  follow: 'tab' | 'space' | 'nothing'
  /** It ends where others begin. */
  endsBefore: boolean
}

/** Counts the lists of a document, in the order in which their paragraphs come. */
export class Numbering {
  private readonly lists = new Map<string, { levels: Map<number, XmlNode>; key: string; starts: Map<number, number> }>()
  private readonly counts = new Map<string, (number | undefined)[]>()

  constructor(part: XmlNode | undefined, styles: Styles) {
    const kinds = new Map(childrenOf(part, 'abstractNum').map((kind) => [attributeOf(kind, 'abstractNumId'), kind]))
    const lists = new Map(childrenOf(part, 'num').map((list) => [attributeOf(list, 'numId') ?? '', list]))
    const kindOf = (list: XmlNode | undefined): XmlNode | undefined =>
      kinds.get(attributeOf(descend(list, 'abstractNumId')))
    for (const [id, list] of lists) {
      const own = kindOf(list)
      const link = attributeOf(descend(own, 'numStyleLink'))
      // A kind may only point to a style: the way then leads from the style to its list and on to
      // that list's kind. If a step finds nothing, the list's own kind stays.
      const kind = (link && kindOf(lists.get(styles.listOf(link) ?? ''))) || own
      const levels = new Map(childrenOf(kind, 'lvl').map((level) => [Number(attributeOf(level, 'ilvl')), level]))
      const starts = new Map<number, number>()
      for (const override of childrenOf(list, 'lvlOverride')) {
        const level = Number(attributeOf(override, 'ilvl'))
        const [start, other] = [attributeOf(descend(override, 'startOverride')), descend(override, 'lvl')]
        if (start !== undefined) starts.set(level, Number(start))
        // Replaces the level for this list only, as `levels` is a new map for each. Without a
        // start of its own, the list still shares its kind's count.
        if (other) levels.set(level, other)
      }
      // lists of one kind go on counting unless they say where they begin
      const key = starts.size > 0 ? `list ${id}` : `kind ${attributeOf(kind, 'abstractNumId')}`
      this.lists.set(id, { levels, key, starts })
    }
  }

  next(id: string, depth: number): ListMark | undefined {
    const list = this.lists.get(id)
    const level = list?.levels.get(depth)
    if (!list || !level) return undefined
    const counts = this.counts.get(list.key) ?? []
    this.counts.set(list.key, counts)
    const startOf = (one: number): number =>
      list.starts.get(one) ?? Number(attributeOf(descend(list.levels.get(one), 'start')) ?? 1)
    // Forgets the levels below this one, so that they begin anew: [1, 2] at depth 0 becomes [1],
    // then [2]. `min` keeps a shorter array from growing.
    counts.length = Math.min(counts.length, depth + 1)
    // One less than the start, as one is added at once: a start of 12 gives 12 first, then 13.
    counts[depth] = (counts[depth] ?? startOf(depth) - 1) + 1

    const formatOf = (one: number): string => attributeOf(descend(list.levels.get(one), 'numFmt')) ?? 'decimal'
    const pattern = attributeOf(descend(level, 'lvlText')) ?? ''
    const letters = descend(level, 'rPr')
    const isBullet = formatOf(depth) === 'bullet'
    const isLegal = isSet(descend(level, 'isLgl'))
    const text = isBullet
      ? drawableBullet(pattern, attributeOf(descend(letters, 'rFonts'), 'ascii'))
      : pattern.replaceAll(/%(\d)/g, (_sign, digit: string) => {
          // Patterns count levels from 1, the arrays from 0. A level above that had no paragraph
          // yet shows its start, without being counted.
          const one = Number(digit) - 1
          return countIn(isLegal ? 'decimal' : formatOf(one), counts[one] ?? startOf(one))
        })
    const follow = attributeOf(descend(level, 'suff'))
    return {
      text,
      paragraph: descend(level, 'pPr'),
      letters,
      follow: follow === 'space' || follow === 'nothing' ? follow : 'tab',
      endsBefore: /^(right|end)$/.test(attributeOf(descend(level, 'lvlJc')) ?? ''),
    }
  }
}
