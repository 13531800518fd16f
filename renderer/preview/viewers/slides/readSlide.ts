/*
 * Reads the shapes of a slide from its XML into plain objects that the viewers draw. readSlide
 * goes through master, layout and slide, and readShapes walks each tree, handing nodes to the
 * readers of plain shapes, groups and frames, which call it again for nested shapes. What they
 * share travels in a Reading. Plain shapes fill gaps with the properties of the placeholders above
 * them and with styles of the theme. The readers of shapes are generators, so they do nothing
 * until someone runs them.
 */
import { type Chart, readChart } from '../charts/readChart'
import { readColor, type Theme } from '../office/colors'
import { type Fill, type Line, pixels, readFill, readLine, readPictureFill } from '../office/fills'
import { readLongPart, type ReadPart, readXmlPart, relationsOf, webLinksOf } from '../office/parts'
import { finish, type Steps } from '../office/Turn'
import { descend, findAll, type XmlNode } from '../office/xml'
import { type Deck, readChain, type ShapeSource, type Sheet, type SheetChain } from './deck'
import { boxOutline, type Insets, newRoom, type OutlinePart, readGeometry, type Room } from '../shapes/outlines'
import { readTable, type SlideTable } from './readTable'
import { readText, type SlideText, type TextStyles } from './readText'
import { cutToSight } from './sight'

/** In pixels of the slide, or of the group around it. */
interface Place {
  x: number
  y: number
  width: number
  height: number
  /** In degrees. */
  turn: number
  isFlippedAcross: boolean
  isFlippedDown: boolean
}

/**
 * Which fields are set tells the kind: shapes for a group or diagram, table or chart for a frame,
 * outline, fill, line and text for the rest. The places of nested shapes count from the corner of
 * the shape around them.
 */
export interface Shape {
  place: Place
  name: string
  outline?: OutlinePart[]
  fill?: Fill
  line?: Line
  text?: SlideText
  /** Between the edges of the shape and the place for its text. */
  textInsets?: Insets
  /** Of a group. */
  shapes?: Shape[]
  table?: SlideTable
  chart?: Chart
  link?: string
}

export interface Slide {
  background?: Fill
  shapes: Shape[]
}

/**
 * Groups pass on a copy with another fit and groupFill, but room stays the same object, so nested
 * shapes draw on it, too.
 */
interface Reading {
  deck: ShapeSource
  chain: SheetChain
  sheet: Sheet
  /** Placeholders lend their properties; they are drawn on the slide itself only. */
  isSlide: boolean
  /** How the places inside of a group become those of the slide. */
  fit: (place: Place) => Place
  /** Left for all shapes together. */
  room: Room
}

export function* readSlide(deck: Deck, path: string): Steps<Slide> {
  const chain = yield* readChain(deck, path)
  const { slide, layout, master } = chain
  const isHidden = (sheet?: Sheet): boolean => sheet?.root.attributes.showMasterSp === '0'
  // A slide that hides the shapes of its master also hides those of the layout; a layout that does
  // so hides the master's only. The master comes first, since later shapes cover earlier ones.
  const below = isHidden(slide) ? [] : isHidden(layout) ? [layout] : [master, layout]
  const shapes: Shape[] = []
  const reading = { deck, chain, fit: (place: Place) => place, room: newRoom() }
  for (const sheet of [...below, slide]) {
    const tree = descend(sheet?.root, 'cSld', 'spTree')
    if (sheet) shapes.push(...(yield* readShapes(tree, { ...reading, sheet, isSlide: sheet === slide })))
  }
  return { background: readBackground(chain), shapes }
}

interface Surrounding {
  read: ReadPart
  /** The part in which the shapes stand. */
  root: XmlNode
  path: string
  theme: Theme
  /** In points. */
  fontSize: number
}

/** Shapes of other files are written as those of slides. @param tree an element with shapes in it */
export function readLoneShapes(tree: XmlNode, { read, root, path, theme, fontSize }: Surrounding): Shape[] {
  const sheet: Sheet = {
    root,
    path,
    around: { theme, fonts: {}, relations: relationsOf(read, path), links: webLinksOf(read, path), slideNumber: 1 },
  }
  // Sizes are written in hundredths of a point, so 11 becomes 1100. This level takes the place of
  // a deck's text style, as there is no master to decide.
  const letters = { name: 'defRPr', attributes: { sz: String(fontSize * 100) }, children: [], text: '' }
  const level = { name: 'lvl1pPr', attributes: {}, children: [letters], text: '' }
  const shapes = readShapes(tree, {
    deck: { file: { read }, textStyle: { name: '', attributes: {}, children: [level], text: '' } },
    chain: { slide: sheet, themeRelations: new Map() },
    sheet,
    isSlide: true,
    fit: (place) => place,
    room: newRoom(),
  })
  return finish(shapes)
}

/** How a diagram was drawn last: it brings that along. @param relations of the part in which it stands */
export function openDiagram(
  diagram: XmlNode,
  read: ReadPart,
  relations: ReadonlyMap<string, string>,
): { tree: XmlNode; path: string } | undefined {
  // Two steps lead to the drawing: the diagram names its data, and an extension in there names the
  // drawing. That second id, too, is looked up in the relations of the part that holds the
  // diagram, not in those of the data.
  const data = readXmlPart(read, relations.get(diagram.attributes['r:dm'] ?? '') ?? '')
  const [extension] = findAll(data, 'dataModelExt')
  const path = relations.get(extension?.attributes.relId ?? '') ?? ''
  const tree = descend(readXmlPart(read, path), 'spTree')
  return tree && { tree, path }
}

/**
 * The nearest sheet with a background decides, even if no fill comes of it; those further away are
 * not asked then.
 */
function readBackground(chain: SheetChain): Fill | undefined {
  for (const sheet of [chain.slide, chain.layout, chain.master]) {
    const background = descend(sheet?.root, 'cSld', 'bg')
    if (!sheet || !background) continue
    const reference = descend(background, 'bgRef')
    return reference
      ? readStyle(reference, 'bgFillStyleLst', chain)
      : readFill(descend(background, 'bgPr'), sheet.around)
  }
  return undefined
}

/** Themes have three fills each for shapes and backgrounds, coloured by who refers to them. */
function readStyle(
  reference: XmlNode,
  list: string,
  { slide, themePart, themeRelations }: SheetChain,
): Fill | undefined {
  // Fills for shapes are counted from 1 and those for backgrounds from 1001: 1002 gives 2, the
  // second child of the list. 0, 1000 and a missing idx all mean no fill.
  const number = Number(reference.attributes.idx) % 1000
  const color = readColor(reference, slide.around.theme)
  if (!number) return { kind: 'none' }
  const style = descend(themePart, 'themeElements', 'fmtScheme', list)?.children[number - 1]
  // The fills of a theme say phClr where the colour of the reference belongs. Their pictures are
  // found through the relations of the theme, not of the slide.
  const around = { theme: { ...slide.around.theme, phClr: color ?? '' }, relations: themeRelations }
  return (
    (style && readFill({ name: '', attributes: {}, text: '', children: [style] }, around)) ??
    (color ? { kind: 'color', color } : undefined)
  )
}

function* readShapes(tree: XmlNode | undefined, reading: Reading): Steps<Shape[]> {
  const shapes: Shape[] = []
  for (const node of tree?.children ?? []) {
    yield
    if (node.name === 'AlternateContent') {
      const [choice, fallback] = [descend(node, 'Choice'), descend(node, 'Fallback')]
      // offices write a picture of each formula beside it, other programs at most some words
      const isFormula = findAll(choice, 'oMath').length > 0 && findAll(fallback, 'blip').length === 0
      // The fallback is taken if it has content, the choice otherwise. Formulas are the exception:
      // where the choice holds one and the fallback no picture, the choice is read.
      shapes.push(...(yield* readShapes(fallback?.children.length && !isFormula ? fallback : choice, reading)))
    } else {
      const shape = yield* readShape(node, reading)
      if (shape) shapes.push(shape)
    }
  }
  return shapes
}

function readPlace(transform: XmlNode | undefined): Place | undefined {
  // Without both offset and extent there is no place, and a placeholder looks further up. Turns
  // are in 60000ths of a degree: a rot of 5400000 gives 90.
  const [offset, extent] = [descend(transform, 'off')?.attributes, descend(transform, 'ext')?.attributes]
  if (!transform || !offset || !extent) return undefined
  const { rot, flipH, flipV } = transform.attributes
  return {
    x: pixels(offset.x),
    y: pixels(offset.y),
    width: pixels(extent.cx),
    height: pixels(extent.cy),
    turn: (Number(rot) || 0) / 60_000,
    isFlippedAcross: flipH === '1' || flipH === 'true',
    isFlippedDown: flipV === '1' || flipV === 'true',
  }
}

function* readShape(node: XmlNode, reading: Reading): Steps<Shape | undefined> {
  const { sheet, isSlide, fit, chain } = reading
  const facts = node.children.find(({ name }) => name.startsWith('nv'))
  const { name = '', descr, hidden } = descend(facts, 'cNvPr')?.attributes ?? {}
  const placeholder = descend(facts, 'nvPr', 'ph')
  if (hidden === '1' || (placeholder && !isSlide)) return undefined
  const label = descr || name
  if (node.name === 'grpSp') return yield* readGroup(node, label, reading)
  if (node.name === 'graphicFrame') return yield* readFrame(node, label, reading)
  if (!['sp', 'pic', 'cxnSp'].includes(node.name)) return undefined

  const above = placeholder ? placeholdersAbove(placeholder, chain) : []
  // Ordered from the shape itself to the layout and the master, so that find takes the nearest
  // value. Place, fill, line and geometry are looked for separately: a shape may have its own fill
  // and the place of its layout. The fill of the style is asked only when none of these has one.
  const properties = [node, ...above].map((one) => descend(one, 'spPr'))
  const found = properties.map((one) => readPlace(descend(one, 'xfrm'))).find((one) => one)
  if (!found) return undefined
  const place = fit(found)
  const style = descend(node, 'style')
  const fillReference = descend(style, 'fillRef')
  const lineReference = descend(style, 'lnRef')
  const lineColor =
    lineReference && Number(lineReference.attributes.idx) > 0 ? readColor(lineReference, sheet.around.theme) : undefined
  const fontColor = readColor(descend(style, 'fontRef'), sheet.around.theme)
  const picture = descend(node, 'blipFill')
  const fill = picture
    ? readPictureFill(picture, sheet.around)
    : (properties.map((one) => readFill(one, sheet.around)).find((one) => one) ??
      (fillReference && readStyle(fillReference, 'fillStyleLst', chain)))
  const line = readLine(
    properties.map((one) => descend(one, 'ln')).find((one) => one),
    sheet.around,
    {
      color: lineColor,
    },
  )
  const drawn = properties.find((one) => descend(one, 'prstGeom') ?? descend(one, 'custGeom'))
  const { outline, insets: textInsets } = readGeometry(drawn, place, reading.room)
  // The shape holds only the id of a link; one that isn't among the addresses outside the file
  // leaves the shape without link.
  const link = descend(facts, 'cNvPr', 'hlinkClick')?.attributes['r:id']
  const text = yield* readText(descend(node, 'txBody'), stylesFor(placeholder, above, reading, fontColor), sheet.around)
  return {
    place,
    name: label,
    outline,
    fill: node.name === 'cxnSp' ? undefined : fill,
    line,
    text: text && cutToSlide(text, place, reading.deck),
    textInsets,
    link: link && sheet.around.links.get(link),
  }
}

function cutToSlide(text: SlideText, { y, width, height }: Place, { size }: ShapeSource): SlideText {
  if (!size) return text
  const { isUpright, wraps, columns } = text
  // boxes may be turned, larger than the slide, and begin above it
  const longest = Math.max(Math.hypot(size.width, size.height), width, height)
  const line = isUpright ? height : width
  // A slide of 960 by 540 has a diagonal of about 1101. A wrapped box of 200 by 100 that begins at
  // -50 keeps 200 as width and gets 1151 as height; unwrapped, its width is 1101. Columns multiply
  // the height, as the text runs through one after the other.
  return cutToSight(text, { width: wraps ? line : longest, height: (longest + Math.max(0, -y)) * columns })
}

const TITLES = new Set(['title', 'ctrTitle'])
const OTHERS = new Set(['dt', 'ftr', 'sldNum', 'hdr'])

/** What the layout and the master have in the place of this text. */
function placeholdersAbove(placeholder: XmlNode, { layout, master }: SheetChain): XmlNode[] {
  const { type = 'obj', idx } = placeholder.attributes
  const all = (sheet?: Sheet): [XmlNode, XmlNode['attributes']][] =>
    findAll(descend(sheet?.root, 'cSld', 'spTree'), 'sp', 'pic').flatMap((shape) => {
      const [one] = findAll(shape.children[0], 'ph')
      return one ? [[shape, one.attributes]] : []
    })
  const onLayout = all(layout)
  // Three rounds, from strict to loose: same idx and type, then idx alone (or type, if there is no
  // idx), then any title for a title. A text with idx 1 and no type counts as obj; it misses a
  // body with idx 1 in the first round and finds it in the second.
  const near =
    onLayout.find(([, one]) => idx !== undefined && one.idx === idx && (one.type ?? 'obj') === type) ??
    onLayout.find(([, one]) => (idx === undefined ? (one.type ?? 'obj') === type : one.idx === idx)) ??
    onLayout.find(([, one]) => TITLES.has(type) && TITLES.has(one.type ?? ''))
  // The type on the layout goes first, as the slide may leave it out. The master is then asked for
  // broader kinds: ctrTitle becomes title, and pic or obj becomes body.
  const kind = near?.[1].type ?? type
  const wanted = TITLES.has(kind) ? 'title' : OTHERS.has(kind) ? kind : 'body'
  const far = all(master).find(([, one]) => (one.type ?? 'body') === wanted)
  return [near, far].flatMap((one) => (one ? [one[0]] : []))
}

function stylesFor(
  placeholder: XmlNode | undefined,
  above: XmlNode[],
  { deck, chain }: Reading,
  color?: string,
): TextStyles {
  const { type = 'obj' } = placeholder?.attributes ?? {}
  const kind = !placeholder || OTHERS.has(type) ? 'otherStyle' : TITLES.has(type) ? 'titleStyle' : 'bodyStyle'
  const general = descend(chain.master?.root, 'txStyles', kind)
  // Placeholders have the master's style before that of the deck; for other texts the deck's comes
  // first.
  return {
    levels: [
      ...above.map((one) => descend(one, 'txBody', 'lstStyle')),
      ...(placeholder ? [general, deck.textStyle] : [deck.textStyle, general]),
    ],
    bodies: above.map((one) => descend(one, 'txBody', 'bodyPr')),
    color,
  }
}

function* readGroup(node: XmlNode, name: string, reading: Reading): Steps<Shape | undefined> {
  const transform = descend(node, 'grpSpPr', 'xfrm')
  const own = readPlace(transform)
  const { around } = reading.sheet
  // Shapes may take their fill from the group, so the nearest group that has one is remembered for
  // all that is inside.
  const groupFill = readFill(descend(node, 'grpSpPr'), around) ?? around.groupFill
  const inside = { ...reading, sheet: { ...reading.sheet, around: { ...around, groupFill } } }
  if (!own)
    return {
      place: reading.fit({ x: 0, y: 0, width: 0, height: 0, turn: 0, isFlippedAcross: false, isFlippedDown: false }),
      name,
      shapes: yield* readShapes(node, inside),
    }
  const place = reading.fit(own)
  const [offset, extent] = [descend(transform, 'chOff')?.attributes, descend(transform, 'chExt')?.attributes]
  const [x, y] = [pixels(offset?.x), pixels(offset?.y)]
  // The inside of a group has a scale of its own. With 200 pixels in place and an inner width of
  // 400, across is 0.5. If the inner size is missing or 0, the group's own size stands in, and 1
  // guards against dividing by 0.
  const [across, down] = [
    place.width / (pixels(extent?.cx) || own.width || 1),
    place.height / (pixels(extent?.cy) || own.height || 1),
  ]
  // An inner x of 300 with an inner origin of 100 and a scale of 0.5 becomes 100. The group's own
  // position isn't added, nor its turn or flips: ShapeView nests the shapes in the group's
  // element, which brings these along.
  const fit = (inner: Place): Place => ({
    ...inner,
    x: (inner.x - x) * across,
    y: (inner.y - y) * down,
    width: inner.width * across,
    height: inner.height * down,
  })
  return { place, name, shapes: yield* readShapes(node, { ...inside, fit }) }
}

function* readFrame(node: XmlNode, name: string, reading: Reading): Steps<Shape | undefined> {
  const { deck, sheet, fit } = reading
  const found = readPlace(descend(node, 'xfrm'))
  const content = descend(node, 'graphic', 'graphicData')
  if (!found || !content) return undefined
  const place = fit(found)
  const { relations, theme } = sheet.around
  const table = descend(content, 'tbl')
  if (table) return { place, name, table: yield* readTable(table, deck, sheet.around, place.y) }
  const chartPath = relations.get(descend(content, 'chart')?.attributes['r:id'] ?? '') ?? ''
  const chart = yield* readLongPart(deck.file.read, chartPath)
  if (chart) return { place, name, chart: readChart(chart, theme) }
  const diagram = descend(content, 'relIds')
  const drawn = diagram && openDiagram(diagram, deck.file.read, relations)
  // Places in the drawing are taken as they are, counted from the corner of the frame, so the fit
  // of groups around is left out. A diagram without a drawing becomes an empty group.
  if (diagram) return { place, name, shapes: yield* readShapes(drawn?.tree, { ...reading, fit: (one) => one }) }
  // something of another program, with its picture
  const [picture] = findAll(content, 'pic')
  if (picture) return yield* readShape(picture, reading)
  const path = pictureBeside(findAll(content, 'oleObj')[0]?.attributes.spid, deck.file.read, relations)
  const crop = { left: 0, top: 0, right: 0, bottom: 0 }
  const fill: Fill = { kind: 'picture', path: path ?? '', crop, opacity: 1, isTiled: false }
  return { place, name, outline: boxOutline(place.width, place.height), fill }
}

/** Older files keep the pictures of other programs' objects in a drawing of its own. */
function pictureBeside(id: string | undefined, read: ReadPart, relations: ReadonlyMap<string, string>) {
  // The id names a shape in the drawing, whose image holds another id. That one belongs to the
  // relations of the drawing, not of the slide.
  const path = [...relations.values()].find((target) => target.endsWith('.vml'))
  const shape = path && findAll(readXmlPart(read, path), 'shape').find(({ attributes }) => attributes.id === id)
  const [image] = shape ? findAll(shape, 'imagedata') : []
  return path && relationsOf(read, path).get(image?.attributes['o:relid'] ?? '')
}
