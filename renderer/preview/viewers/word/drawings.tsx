/*
 * Turns pictures, charts, diagrams, shapes and text boxes of a Word text into span elements.
 * buildDrawing reads DrawingML and buildOldDrawing the older VML; both make a box of the right
 * size, fill it and place it where it doesn't stay in the line. Outlines, charts and diagrams are
 * React content in roots of their own, while texts in boxes go back to the builder that called.
 * Both answer undefined when there is nothing to draw, so that the caller can try another form of
 * the same drawing.
 */
import { type ReactNode, startTransition } from 'react'
import { createRoot } from 'react-dom/client'
import { ChartView } from '../charts/Chart'
import { readChart } from '../charts/readChart'
import { type Fill, pixels, readFill, readLine, readPictureFill, type Surroundings } from '../office/fills'
import { fontStack } from '../office/fonts'
import { readLongPart } from '../office/parts'
import type { Steps } from '../office/Turn'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'
import { PictureSource } from '../shapes/pictures'
import { boxOutline, readGeometry } from '../shapes/outlines'
import { ShapeOutline } from '../shapes/ShapeOutline'
import { openDiagram, readLoneShapes } from '../slides/readSlide'
import { ShapeView } from '../slides/ShapeView'
import css from './word.module.css'
import { create, dress, type Surrounding, type TextBuilder } from './elements'
import type { PageKind } from './wordFile'

/**
 * What fills and lines need to find the theme's colours and the pictures behind relation ids.
 */
const around = (builder: TextBuilder, { part }: Surrounding): Surroundings => ({
  theme: builder.word.theme,
  relations: part.relations,
})

function mount(element: HTMLElement, content: ReactNode, { signal, word }: TextBuilder): void {
  // The root owns all content of its element, so nothing else may be put into that element by
  // hand.
  const root = createRoot(element)
  // so the page may answer between the parts of a large chart
  startTransition(() => root.render(<PictureSource value={word.file}>{content}</PictureSource>))
  // not while the viewer itself is being taken away
  signal.addEventListener('abort', () => setTimeout(() => root.unmount()))
}

/** A picture, chart or shape, in the line or beside it. */
export function* buildDrawing(
  node: XmlNode,
  builder: TextBuilder,
  surrounding: Surrounding,
): Steps<HTMLElement | undefined> {
  // An inline frame stands in the line like a letter, an anchor has a place of its own.
  const frame = childrenOf(node, 'inline', 'anchor')[0]
  const extent = descend(frame, 'extent')?.attributes
  const [width, height] = [pixels(extent?.cx), pixels(extent?.cy)]
  const content = descend(frame, 'graphic', 'graphicData')?.children[0]
  if (!frame || !content) return undefined
  const box = create('span', css.drawing)
  dress(box, { width: `${width}px`, height: `${height}px` })
  const label = descend(frame, 'docPr')?.attributes
  const name = label?.descr ?? label?.name ?? ''
  if (content.name === 'chart') {
    const path = surrounding.part.relations.get(content.attributes['r:id'] ?? '') ?? ''
    // Pauses while it reads, as the data of a chart can be long.
    const part = yield* readLongPart(builder.word.file.read, path)
    if (!part) return undefined
    mount(box, <ChartView chart={readChart(part, builder.word.theme)} width={width} height={height} />, builder)
  } else if (content.name === 'relIds') {
    const { read } = builder.word.file
    const { theme } = builder.word
    const diagram = openDiagram(content, read, surrounding.part.relations)
    if (!diagram) return undefined
    const shapes = readLoneShapes(diagram.tree, { read, root: diagram.tree, path: diagram.path, theme, fontSize: 11 })
    // The list is rendered once and not reordered, so the index will do as a key.
    mount(
      box,
      shapes.map((shape, index) => <ShapeView key={index} shape={shape} />),
      builder,
    )
  } else fillShape(box, content, { width, height, name }, builder, surrounding)
  // An inline frame needs no more than its size, which is set already.
  if (frame.name === 'anchor') place(box, frame, { width, height }, surrounding)
  return box
}

interface Measures {
  width: number
  height: number
  name: string
  /** Of the group around it. */
  groupFill?: Fill
}

/** Shapes, also those in groups, with the texts in them. */
function fillShape(
  box: HTMLElement,
  shape: XmlNode,
  { width, height, name, groupFill }: Measures,
  builder: TextBuilder,
  surrounding: Surrounding,
): void {
  const surroundings = { ...around(builder, surrounding), groupFill }
  if (shape.name === 'wgp' || shape.name === 'grpSp' || shape.name === 'wpc') {
    const transform = descend(shape, 'grpSpPr', 'xfrm')
    const [offset, extent] = [descend(transform, 'chOff')?.attributes, descend(transform, 'chExt')?.attributes]
    // A group has a coordinate space of its own that is stretched to its size: a space 200px wide,
    // shown at 400px, makes across 2. Without a given space the scale is 1, and the last 1 keeps a
    // group of no size from dividing zero by zero.
    const [across, down] = [width / (pixels(extent?.cx) || width || 1), height / (pixels(extent?.cy) || height || 1)]
    // A group without a fill hands on the one it got itself, so that fills pass through nested
    // groups.
    const fill = readFill(descend(shape, 'grpSpPr'), surroundings) ?? groupFill
    for (const child of childrenOf(shape, 'wsp', 'pic', 'grpSp')) {
      // Shapes and pictures keep their place in spPr, nested groups in grpSpPr.
      const own = descend(child, 'spPr', 'xfrm') ?? descend(child, 'grpSpPr', 'xfrm')
      const [at, size] = [descend(own, 'off')?.attributes, descend(own, 'ext')?.attributes]
      const inner = create('span', css.part)
      const measures = { width: pixels(size?.cx) * across, height: pixels(size?.cy) * down, name: '', groupFill: fill }
      // The start of the group's space is taken off before scaling: with across 2 and a start at
      // 10px, a child at 50px lands at 80px.
      dress(inner, {
        left: `${(pixels(at?.x) - pixels(offset?.x)) * across}px`,
        top: `${(pixels(at?.y) - pixels(offset?.y)) * down}px`,
        width: `${measures.width}px`,
        height: `${measures.height}px`,
      })
      // The size handed over is scaled already, so a nested group finds its own scale from the
      // room it really gets.
      fillShape(inner, child, measures, builder, surrounding)
      box.append(inner)
    }
    return
  }
  const properties = descend(shape, 'spPr')
  const picture = descend(shape, 'blipFill')
  // Angles count in 60000ths of a degree: 5400000 is 90deg. A missing one gives NaN, which the
  // test drops. The whole box is turned, so its text turns with the outline.
  const turn = Number(descend(properties, 'xfrm')?.attributes.rot) / 60_000
  if (turn) box.style.rotate = `${turn}deg`
  // React takes over what is inside of this element, so the text goes into another one beside it.
  const drawn = create('span', css.part)
  const { flipH, flipV } = descend(properties, 'xfrm')?.attributes ?? {}
  const place = { width, height, isFlippedAcross: flipH === '1', isFlippedDown: flipV === '1' }
  const { outline, insets: free } = readGeometry(properties, place)
  mount(
    drawn,
    <ShapeOutline
      outline={outline}
      place={place}
      fill={picture ? readPictureFill(picture, surroundings) : readFill(properties, surroundings)}
      line={readLine(descend(properties, 'ln'), surroundings)}
      name={picture ? name : undefined}
    />,
    builder,
  )
  box.append(drawn)
  const text = descend(shape, 'txbx', 'txbxContent')
  if (!text) return
  const insets = descend(shape, 'bodyPr')?.attributes ?? {}
  // In the order of CSS padding: top, right, bottom, left. The insets of the outline are matched
  // by index and have to come in the same order.
  const usual = { tIns: 5, rIns: 10, bIns: 5, lIns: 10 }
  // The test is for undefined, because an inset of 0 is a wish, too. With nothing given and no
  // insets of the outline the result is 5px 10px 5px 10px.
  const padding = Object.entries(usual).map(
    ([name, inset], side) => `${(insets[name] === undefined ? inset : pixels(insets[name])) + free[side]!}px`,
  )
  const inner = create('span', css.boxText)
  dress(inner, {
    padding: padding.join(' '),
    justifyContent: { ctr: 'center', b: 'end' }[insets.anchor ?? ''],
    writingMode: { eaVert: 'vertical-rl', vert: 'vertical-rl', vert270: 'sideways-lr' }[insets.vert ?? ''],
  })
  // The text in a box starts without the look of the text around it, and isInside tells drawings
  // in it that places on the page don't apply. It is built at once, because this function can't
  // pause.
  inner.append(...builder.build(text.children, { ...surrounding, look: undefined, isInside: true }))
  box.append(inner)
}

/** Newer ways to tell a place come with an older one. */
const positionOf = (frame: XmlNode, name: string): XmlNode | undefined =>
  descend(frame, name) ??
  childrenOf(frame, 'AlternateContent')
    .map((choice) => descend(choice, 'Fallback', name))
    .find((one) => one)

/** Beside the text, above it or on the page: pages move what is theirs to its place. */
function place(
  box: HTMLElement,
  frame: XmlNode,
  size: { width: number; height: number },
  { page, isInside }: Surrounding,
): void {
  const { margin } = page
  const [across, down] = ['positionH', 'positionV'].map((name) => positionOf(frame, name))
  const offsetOf = (position?: XmlNode): number => pixels(descend(position, 'posOffset')?.text)
  const from = across?.attributes.relativeFrom ?? 'column'
  const align = descend(across, 'align')?.text.trim()
  const isFromPage = from === 'page' || from === 'leftMargin'
  // Starting points other than the page and its left margin are taken as the area between the
  // margins.
  const [start, end] = isFromPage ? [0, page.width] : [margin.left, page.width - margin.right]
  const free = end - start - size.width
  // On a page 800px wide with margins of 100px, a centred picture of 200px has 400px free and
  // begins at 300px. The offset counts when no align is given; left and inside begin at the start.
  const left =
    start +
    (align === 'center' ? free / 2 : align === 'right' || align === 'outside' ? free : align ? 0 : offsetOf(across))
  // True when no part of the box reaches into the width of the text.
  const isBeside = left + size.width <= margin.left || left >= page.width - margin.right
  // The name of a node, such as wrapSquare, tells the kind of wrapping.
  const given = frame.children.find(({ name }) => name.startsWith('wrap'))?.name ?? 'wrapNone'
  // no text runs around what lies in the margin
  const wrap = isBeside && !isInside ? 'wrapNone' : given
  const gap = (name: string): string => `${pixels(frame.attributes[name])}px`

  // The box stays in the flow as a block, so its left is counted from the edge of the text, not
  // from that of the page.
  if (wrap === 'wrapTopAndBottom') {
    const sides = { center: 'auto', right: 'auto 0 auto auto' }[align ?? ''] ?? `0 0 0 ${left - margin.left}px`
    dress(box, { display: 'block', margin: align === 'center' ? '0 auto' : sides, textIndent: '0' })
  } else if (wrap !== 'wrapNone') {
    // A float knows two sides, so the half of the page that holds the box's middle decides. With
    // the page above, a box of 200px at 350px has its middle at 450px and goes right, with 800 -
    // 100 - 350 - 200 = 150px beside it.
    const isRight = left + size.width / 2 > page.width / 2
    dress(box, {
      float: isRight ? 'right' : 'left',
      marginLeft: isRight ? gap('distL') : `${Math.max(0, left - margin.left)}px`,
      marginRight: isRight ? `${Math.max(0, page.width - margin.right - left - size.width)}px` : gap('distR'),
      marginTop: gap('distT'),
      marginBottom: gap('distB'),
    })
  } else {
    const vertical = down?.attributes.relativeFrom ?? 'paragraph'
    const verticalAlign = descend(down, 'align')?.text.trim()
    box.classList.add(css.free!)
    if (frame.attributes.behindDoc === '1') box.style.zIndex = '-1'
    // These places depend on where the paragraph ends up, so the box stays with it and counts from
    // the edge of the text. Inside of a box or note the page's measures don't apply, and the
    // offset is taken as it is.
    if (isInside || /^(paragraph|line)$/.test(vertical)) {
      dress(box, { left: `${isInside ? offsetOf(across) : left - margin.left}px`, top: `${offsetOf(down)}px` })
      return
    }
    // Starting points other than the page are taken as the area between the upper and lower
    // margin; y is then found the way left was.
    const [top, bottom] = vertical === 'page' ? [0, page.height] : [margin.top, page.height - margin.bottom]
    const rest = bottom - top - size.height
    const y =
      top +
      (verticalAlign === 'center' ? rest / 2 : verticalAlign === 'bottom' ? rest : verticalAlign ? 0 : offsetOf(down))
    dress(box, { left: `${left}px`, top: `${y}px` })
    // Marks a box whose left and top count from the page's corner, unlike those that returned
    // above.
    box.dataset.onPage = ''
  }
}

/** Pictures, text boxes and letters that are drawn as a shape, as older versions wrote them. */
export function buildOldDrawing(
  node: XmlNode,
  builder: TextBuilder,
  surrounding: Surrounding,
): HTMLElement | undefined {
  const [shape] = findAll(node, 'shape', 'rect', 'roundrect', 'oval')
  const style = readOldStyle(shape)
  const [image] = findAll(shape, 'imagedata')
  const [text] = findAll(shape, 'txbxContent')
  const [letters] = findAll(shape, 'textpath')
  const words = letters?.attributes.string
  // A shape with none of these gives nothing, so no empty box stands in the text.
  if (!image && !text && !words) return undefined
  const box = create('span', css.drawing)
  // A missing length and one of zero fall back to 200 by 100px, as a box without size would not be
  // seen.
  const [width, height] = [lengthIn(style, 'width') || 200, lengthIn(style, 'height') || 100]
  // A box with text has no fixed height, so it can grow with its words.
  dress(box, { width: `${width}px`, height: text ? undefined : `${height}px` })
  if (words) {
    // The letters stand at 87% of the height, 87px for 100px, which leaves room for what hangs
    // below the line. textLength stretches or squeezes them to the full width.
    const line = createSvg('text', { y: height * 0.87, textLength: width, lengthAdjust: 'spacingAndGlyphs' }, words)
    Object.assign(line.style, {
      fontFamily: fontStack([readOldStyle(letters).get('font-family')?.replaceAll('"', '')]) ?? '',
      fontSize: `${height}px`,
      // an index may follow
      fill: /^#?\w+/.exec(shape?.attributes.fillcolor ?? '')?.[0] ?? '',
      opacity: readNumber(descend(shape, 'fill')?.attributes.opacity, 1),
    })
    box.append(createSvg('svg', { width, height, role: 'img', 'aria-label': words }, line))
  } else if (image) {
    const path = surrounding.part.relations.get(image.attributes['r:id'] ?? '') ?? ''
    const picture = {
      kind: 'picture',
      path,
      crop: { left: 0, top: 0, right: 0, bottom: 0 },
      opacity: Math.min(1, readNumber(image.attributes.gain, 1)),
      isTiled: false,
    } as const
    mount(
      box,
      <ShapeOutline
        outline={boxOutline(width, height)}
        place={{ width, height }}
        fill={picture}
        name={image.attributes['o:title'] ?? ''}
      />,
      builder,
    )
  } else {
    const inner = create('span', `${css.boxText} ${css.oldBox}`)
    inner.append(...builder.build(text!.children, { ...surrounding, look: undefined, isInside: true }))
    box.append(inner)
  }
  // all programs take over this name, and some leave out that it lies behind the text
  if (/watermark/i.test(shape?.attributes.id ?? '')) placeBehind(box, style, { width, height }, surrounding.page)
  return box
}

/** Watermarks stand on all pages: React would take a while for each. */
function createSvg(
  name: 'svg' | 'text',
  attributes: Record<string, string | number>,
  content: Node | string,
): SVGElement {
  // Without the namespace the browser would make unknown HTML elements that draw nothing, and
  // would turn names such as textLength into small letters.
  const element = document.createElementNS('http://www.w3.org/2000/svg', name)
  for (const [key, value] of Object.entries(attributes)) element.setAttribute(key, String(value))
  element.append(content)
  return element
}

type OldStyle = ReadonlyMap<string, string>

/**
 * Splits a text like "width:120pt;height:60pt" into two entries. Values stay texts with their
 * units until lengthIn or readNumber reads them.
 */
const readOldStyle = (node: XmlNode | undefined): OldStyle =>
  new Map((node?.attributes.style ?? '').split(';').map((one) => one.trim().split(':', 2) as [string, string]))

function lengthIn(style: OldStyle, name: string): number {
  // The result is in pixels, 96 to the inch: "120pt" gives 160 and "2in" gives 192. A missing
  // value gives 0, and a unit that isn't in the table counts as pixels.
  const [, number = '0', unit] = /^(-?[\d.]+)(\w*)/.exec(style.get(name) ?? '') ?? []
  return Number(number) * ({ pt: 4 / 3, in: 96, cm: 37.8, mm: 3.78 }[unit ?? ''] ?? 1)
}

/** Parts may be counted in 65536ths: ".5" is "32768f". */
const readNumber = (value: string | undefined, usual: number): number =>
  value ? Number.parseFloat(value) / (/f/.test(value) ? 65_536 : 1) : usual

/** On the page, below its text. */
function placeBehind(
  box: HTMLElement,
  style: OldStyle,
  { width, height }: { width: number; height: number },
  { margin, width: across, height: down }: PageKind,
): void {
  // Finds the start in one direction. On a page 800px wide with margins of 100px, a centred
  // watermark of 400px begins at 100 + (600 - 400) * 0.5 = 200px.
  const startOf = (way: string, side: string, [before, after]: [number, number], whole: number, size: number) => {
    const isFromPage = style.get(`mso-position-${way}-relative`) === 'page'
    const [start, end] = isFromPage ? [0, whole] : [before, whole - after]
    // A position that isn't in the table, or none at all, leaves share undefined; then the margin
    // in the style counts from the start.
    const share = { center: 0.5, right: 1, bottom: 1, left: 0, top: 0 }[style.get(`mso-position-${way}`) ?? '']
    return `${start + (share === undefined ? lengthIn(style, `margin-${side}`) : (end - start - size) * share)}px`
  }
  box.classList.add(css.free!, css.watermark!)
  dress(box, {
    left: startOf('horizontal', 'left', [margin.left, margin.right], across, width),
    top: startOf('vertical', 'top', [margin.top, margin.bottom], down, height),
    rotate: `${readNumber(style.get('rotation'), 0)}deg`,
  })
  // Both places count from the page's corner, so the box gets the same mark that place gives.
  box.dataset.onPage = ''
}
