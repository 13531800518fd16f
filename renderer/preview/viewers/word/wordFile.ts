/** A text document with all that its texts refer to. */
import { UnreadableFile } from '../failure'
import { readTheme, type Theme } from '../office/colors'
import { themeFonts } from '../office/fonts'
import { type OfficePackage, openPackage } from '../office/openPackage'
import { readXmlPart, relatedPath, relationsOf, webLinksOf } from '../office/parts'
import type { Turn } from '../office/Turn'
import { childrenOf, descend, readLongXml, type XmlNode } from '../office/xml'
import { acceptChanges } from './acceptChanges'
import { Numbering } from './Numbering'
import { attributeOf, isSet, Styles, twips } from './properties'

/** The document's text, a header, the notes ...: each has relations of its own. */
export interface TextPart {
  root: XmlNode
  path: string
  relations: ReadonlyMap<string, string>
  links: ReadonlyMap<string, string>
}

export interface WordFile {
  file: OfficePackage
  main: TextPart
  /** Somebody's changes wait for a decision: the text is shown as if all were accepted. */
  hasChanges: boolean
  styles: Styles
  numbering: Numbering
  theme: Theme
  /** Fonts by the names under which texts ask for the theme's. */
  fonts: Readonly<Record<string, string>>
  notes: Record<'footnote' | 'endnote', { part?: TextPart; byId: Map<string, XmlNode> }>
  hasEvenPages: boolean
  /** The part to which a relation of another one leads. */
  open: (path: string | undefined) => TextPart | undefined
}

export async function openWord(data: Uint8Array<ArrayBuffer>, signal: AbortSignal, turn: Turn): Promise<WordFile> {
  const file = await openPackage(data, signal)
  const { read } = file
  const asPart = (root: XmlNode, path: string): TextPart => ({
    root,
    path,
    relations: relationsOf(read, path),
    links: webLinksOf(read, path),
  })
  const open = (path: string | undefined): TextPart | undefined => {
    const root = path && readXmlPart(read, path)
    return root ? asPart(root, path) : undefined
  }
  const mainPath = relatedPath(read, '', 'officeDocument') ?? 'word/document.xml'
  const text = read(mainPath)
  if (!text) throw new UnreadableFile('damaged')
  const root = await readLongXml(new TextDecoder().decode(text), turn)
  const hasChanges = await turn.finish(acceptChanges(root))
  const main = asPart(root, mainPath)
  const beside = (use: string): string => relatedPath(read, mainPath, use) ?? ''
  const styles = new Styles(readXmlPart(read, beside('styles')))
  const themePart = readXmlPart(read, beside('theme'))
  const notesOf = (kind: 'footnote' | 'endnote') => {
    const part = open(beside(`${kind}s`))
    const notes = childrenOf(part?.root, kind)
    return { part, byId: new Map(notes.map((note) => [attributeOf(note, 'id') ?? '', note])) }
  }
  return {
    file,
    main,
    hasChanges,
    styles,
    numbering: new Numbering(readXmlPart(read, beside('numbering')), styles),
    theme: readTheme(themePart),
    fonts: fontsOf(themePart),
    notes: { footnote: notesOf('footnote'), endnote: notesOf('endnote') },
    hasEvenPages: isSet(descend(readXmlPart(read, beside('settings')), 'evenAndOddHeaders')),
    open,
  }
}

function fontsOf(theme: XmlNode | undefined): Record<string, string> {
  const { major, minor } = themeFonts(theme)
  return {
    majorHAnsi: major.latin,
    majorAscii: major.latin,
    majorEastAsia: major.chinese,
    minorHAnsi: minor.latin,
    minorAscii: minor.latin,
    minorEastAsia: minor.chinese,
  }
}

/** Pages of one kind that follow one another. Lengths in pixels. */
export interface PageKind {
  width: number
  height: number
  margin: { top: number; right: number; bottom: number; left: number; header: number; footer: number }
  columns: number
  columnGap: number
  /** Of lines that keep to a grid. */
  linePitch?: number
  startsPage: boolean
  hasFirst: boolean
  /** Relation ids by kind: "default", "first" and "even". */
  headers: Record<string, string>
  footers: Record<string, string>
  border?: XmlNode
}

/** @param before the section above, whose headers go on where this one has none */
export function readPageKind(section: XmlNode | undefined, before?: PageKind): PageKind {
  const size = descend(section, 'pgSz')
  const margin = descend(section, 'pgMar')
  const columns = descend(section, 'cols')
  const grid = descend(section, 'docGrid')
  const references = (name: string): Record<string, string> =>
    Object.fromEntries(
      childrenOf(section, name).map((node) => [attributeOf(node, 'type') ?? 'default', node.attributes['r:id'] ?? '']),
    )
  const side = (name: string, usual: number): number => Math.abs(twips(margin, name) ?? usual)
  return {
    width: twips(size, 'w') ?? 794,
    height: twips(size, 'h') ?? 1123,
    margin: {
      top: side('top', 96),
      right: side('right', 120),
      bottom: side('bottom', 96),
      left: side('left', 120),
      header: side('header', 57),
      footer: side('footer', 66),
    },
    columns: Number(attributeOf(columns, 'num')) || 1,
    columnGap: twips(columns, 'space') ?? 48,
    linePitch: attributeOf(grid, 'type')?.startsWith('lines') ? twips(grid, 'linePitch') : undefined,
    startsPage: attributeOf(descend(section, 'type')) !== 'continuous',
    hasFirst: isSet(descend(section, 'titlePg')),
    headers: { ...before?.headers, ...references('headerReference') },
    footers: { ...before?.footers, ...references('footerReference') },
    border: descend(section, 'pgBorders'),
  }
}
