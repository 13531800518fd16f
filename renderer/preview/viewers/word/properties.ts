/** Properties of texts add up: defaults of the document, styles that stand on others, then what the text itself says. */
import { childrenOf, descend, type XmlNode } from '../office/xml'

/** Elements such as `jc` or `rFonts` by their names. */
export type Properties = Readonly<Record<string, XmlNode | undefined>>

/** Of these, attributes that aren't given stay as they were. */
const ADDING = new Set(['rFonts', 'ind', 'spacing'])
/** The two ways to move a first line exclude each other. */
const FIRST_LINE = ['firstLine', 'firstLineChars', 'hanging', 'hangingChars']

export function withProperties(base: Properties, node: XmlNode | undefined): Properties {
  if (!node || node.children.length === 0) return base
  const result: Record<string, XmlNode | undefined> = { ...base }
  for (const child of node.children) {
    const before = result[child.name]
    if (!before || !ADDING.has(child.name)) result[child.name] = child
    else {
      const kept = { ...before.attributes }
      if (FIRST_LINE.some((name) => `w:${name}` in child.attributes))
        for (const name of FIRST_LINE) delete kept[`w:${name}`]
      // a font by its name takes the place of the theme's
      for (const name of ['ascii', 'hAnsi', 'eastAsia'])
        if (`w:${name}` in child.attributes) delete kept[`w:${name}Theme`]
      result[child.name] = { ...child, attributes: { ...kept, ...child.attributes } }
    }
  }
  return result
}

export const attributeOf = (node: XmlNode | undefined, name = 'val'): string | undefined =>
  node?.attributes[`w:${name}`]

/** Twentieths of a point, in pixels. */
export const twips = (node: XmlNode | undefined, ...names: string[]): number | undefined => {
  for (const name of names) {
    const value = attributeOf(node, name)
    if (value !== undefined && value !== 'auto') return Number.parseFloat(value) / (value.endsWith('pt') ? 0.75 : 15)
  }
  return undefined
}

export const isSet = (node: XmlNode | undefined): boolean =>
  node !== undefined && !/^(0|false|off|none)$/.test(attributeOf(node) ?? '1')

export interface Look {
  letters: Properties
  paragraph: Properties
}

export interface TableStyle extends Look {
  table: Properties
  cell: Properties
  /** For the first row, every second column and so on. */
  parts: Record<string, (Look & { cell: Properties; row: Properties }) | undefined>
}

/** Looks by the names of their styles. */
export class Styles {
  readonly defaults: Look
  private readonly byId: Map<string, XmlNode>
  private readonly defaultIds = new Map<string, string>()
  private readonly known = new Map<string, Look>()

  constructor(part: XmlNode | undefined) {
    const styles = childrenOf(part, 'style')
    // nothing can ask for a style without an id, but it may be the one of all texts
    const named = styles.map((style, index) => [attributeOf(style, 'styleId') || `style ${index}`, style] as const)
    this.byId = new Map(named)
    for (const [id, style] of named)
      if (/^(1|true)$/.test(attributeOf(style, 'default') ?? ''))
        this.defaultIds.set(attributeOf(style, 'type') ?? '', id)
    const defaults = descend(part, 'docDefaults')
    this.defaults = {
      letters: withProperties({}, descend(defaults, 'rPrDefault', 'rPr')),
      paragraph: withProperties({}, descend(defaults, 'pPrDefault', 'pPr')),
    }
  }

  /** The style and those on which it stands, the nearest first. */
  private chain(id: string | undefined): XmlNode[] {
    const chain: XmlNode[] = []
    for (let style = this.byId.get(id ?? ''); style && !chain.includes(style);) {
      chain.push(style)
      style = this.byId.get(attributeOf(descend(style, 'basedOn')) ?? '')
    }
    return chain
  }

  /** @param base what holds below the style, such as that of the table around */
  look(kind: 'paragraph' | 'character', id: string | undefined, base: Look = this.defaults): Look {
    const wanted =
      id !== undefined && this.byId.has(id) ? id : kind === 'paragraph' ? this.defaultIds.get(kind) : undefined
    const key = `${kind}/${wanted}`
    const known = base === this.defaults ? this.known.get(key) : undefined
    if (known) return known
    let { letters, paragraph } = base
    for (const style of this.chain(wanted).toReversed()) {
      letters = withProperties(letters, descend(style, 'rPr'))
      paragraph = withProperties(paragraph, descend(style, 'pPr'))
    }
    const look = { letters, paragraph }
    if (base === this.defaults) this.known.set(key, look)
    return look
  }

  /** Undefined for ordinary texts. */
  headingLevel(id: string | undefined, paragraph: Properties): number | undefined {
    const outline = Number(attributeOf(paragraph.outlineLvl) ?? 9)
    if (outline < 9) return outline + 1
    // some programs name their titles only
    const names = this.chain(id).map((style) => attributeOf(descend(style, 'name')) ?? '')
    const [, level] = /^heading (\d)$/im.exec(names.join('\n')) ?? []
    return level ? Number(level) : names.some((name) => /^title$/i.test(name)) ? 1 : undefined
  }

  /** The letters of a style alone, on top of others. */
  addLetters(base: Properties, id: string | undefined): Properties {
    let letters = base
    for (const style of this.chain(id).toReversed()) letters = withProperties(letters, descend(style, 'rPr'))
    return letters
  }

  table(id: string | undefined): TableStyle {
    const style: TableStyle = { ...this.defaults, table: {}, cell: {}, parts: {} }
    for (const node of this.chain(id ?? this.defaultIds.get('table')).toReversed()) {
      style.letters = withProperties(style.letters, descend(node, 'rPr'))
      style.paragraph = withProperties(style.paragraph, descend(node, 'pPr'))
      style.table = withProperties(style.table, descend(node, 'tblPr'))
      style.cell = withProperties(style.cell, descend(node, 'tcPr'))
      for (const part of childrenOf(node, 'tblStylePr')) {
        const name = attributeOf(part, 'type') ?? ''
        const before = style.parts[name] ?? { letters: {}, paragraph: {}, cell: {}, row: {} }
        style.parts[name] = {
          letters: withProperties(before.letters, descend(part, 'rPr')),
          paragraph: withProperties(before.paragraph, descend(part, 'pPr')),
          cell: withProperties(before.cell, descend(part, 'tcPr')),
          row: withProperties(before.row, descend(part, 'tblPr')),
        }
      }
    }
    return style
  }

  /** The list to which a style of lists leads. */
  listOf(id: string | undefined): string | undefined {
    return attributeOf(descend(this.byId.get(id ?? ''), 'pPr', 'numPr', 'numId'))
  }
}

export const addProperties = (base: Properties, more: Properties): Properties =>
  withProperties(base, {
    name: '',
    attributes: {},
    text: '',
    children: Object.values(more).filter((one) => one !== undefined),
  })
