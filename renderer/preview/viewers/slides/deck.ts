/** A presentation: its slides stand on layouts, those on a master, and that on a theme. */
import { UnreadableFile } from '../failure'
import { readTheme, type Theme } from '../office/colors'
import { pixels, type Surroundings } from '../office/fills'
import { themeFonts } from '../office/fonts'
import { type OfficePackage, openPackage } from '../office/openPackage'
import { readLongPart, readXmlPart, relatedPath, relationsOf, webLinksOf } from '../office/parts'
import type { Steps } from '../office/Turn'
import { childrenOf, descend, type XmlNode } from '../office/xml'

export interface SlideSurroundings extends Surroundings {
  /** Fonts by the names under which texts ask for the theme's, such as "mn-lt". */
  fonts: Readonly<Record<string, string>>
  /** Addresses outside the file, by their ids. */
  links: ReadonlyMap<string, string>
  slideNumber: number
}

/** What shapes need of the file in which they lie. */
export interface ShapeSource {
  file: Pick<OfficePackage, 'read'>
  tableStyles?: XmlNode
  /** Properties of texts that nothing else decides. */
  textStyle?: XmlNode
  /** In pixels, where nothing shows outside of it. */
  size?: { width: number; height: number }
}

export interface Deck extends ShapeSource {
  size: { width: number; height: number }
  /** Paths of the slides. */
  slides: string[]
  file: OfficePackage
}

export async function openDeck(data: Uint8Array<ArrayBuffer>, signal: AbortSignal): Promise<Deck> {
  const file = await openPackage(data, signal)
  const path = relatedPath(file.read, '', 'officeDocument') ?? 'ppt/presentation.xml'
  const presentation = readXmlPart(file.read, path)
  if (!presentation) throw new UnreadableFile('damaged')
  const relations = relationsOf(file.read, path)
  const ids = childrenOf(descend(presentation, 'sldIdLst'), 'sldId')
  const slides = ids.flatMap(({ attributes }) => relations.get(attributes['r:id'] ?? '') ?? [])
  if (slides.length === 0) throw new UnreadableFile('empty')
  const size = descend(presentation, 'sldSz')?.attributes
  return {
    size: { width: pixels(size?.cx) || 960, height: pixels(size?.cy) || 540 },
    slides,
    file,
    tableStyles: readXmlPart(file.read, relatedPath(file.read, path, 'tableStyles') ?? ''),
    textStyle: descend(presentation, 'defaultTextStyle'),
  }
}

/** A slide, its layout or its master. */
export interface Sheet {
  root: XmlNode
  path: string
  around: SlideSurroundings
}

export interface SheetChain {
  slide: Sheet
  layout?: Sheet
  master?: Sheet
  themePart?: XmlNode
  /** For pictures that the theme brings along. */
  themeRelations: ReadonlyMap<string, string>
}

export function* readChain({ file: { read }, slides }: Deck, path: string): Steps<SheetChain> {
  const next = (from: string, folder: string): string =>
    [...relationsOf(read, from).values()].find((target) => target.includes(`/${folder}/`)) ?? ''
  const layoutPath = next(path, 'slideLayouts')
  const masterPath = next(layoutPath, 'slideMasters')
  const themePath = next(masterPath, 'theme')
  const themePart = readXmlPart(read, themePath)
  const roots = [yield* readLongPart(read, path), ...[layoutPath, masterPath].map((one) => readXmlPart(read, one))]
  const named = readTheme(themePart)
  // the master says which colour of the theme is that of texts, and so on; slides may differ
  const maps = [descend(roots[0], 'clrMapOvr', 'overrideClrMapping'), descend(roots[2], 'clrMap')]
  const map = maps.find((one) => one)?.attributes ?? {}
  const theme: Theme = {
    ...named,
    ...Object.fromEntries(Object.entries(map).map(([name, source]) => [name, named[source] ?? ''])),
  }
  const fonts = fontsOf(themePart)
  const slideNumber = slides.indexOf(path) + 1
  const sheet = (root: XmlNode | undefined, at: string): Sheet | undefined =>
    root && {
      root,
      path: at,
      around: { theme, fonts, relations: relationsOf(read, at), links: webLinksOf(read, at), slideNumber },
    }
  const slide = sheet(roots[0], path)
  if (!slide) throw new UnreadableFile('damaged')
  return {
    slide,
    layout: sheet(roots[1], layoutPath),
    master: sheet(roots[2], masterPath),
    themePart,
    themeRelations: relationsOf(read, themePath),
  }
}

function fontsOf(theme: XmlNode | undefined): Record<string, string> {
  const { major, minor } = themeFonts(theme)
  return { 'mj-lt': major.latin, 'mj-ea': major.chinese, 'mn-lt': minor.latin, 'mn-ea': minor.chinese }
}
