/** The outlines of shapes: those with a name, and those that were drawn by hand. */
// (c) Ecma International: the definitions are part of its standard ECMA-376, "Office Open XML File Formats".
import definitions from 'modern-openxml/presetShapeDefinitions'
import { pixels, UNITS_PER_PIXEL } from '../office/fills'
import { childrenOf, descend, readXml, type XmlNode } from '../office/xml'
import { toRadians, type ValueOf, workOut } from './formulas'

/** A shape may have several, one above the other. */
export interface OutlinePart {
  /** SVG path. */
  path: string
  /** How much lighter than the shape's fill, up to 1, or darker, down to -1. Undefined: it has none. */
  shade?: number
  hasLine: boolean
}

/** Free space between a shape's edges and its words, in pixels. */
export type Insets = [top: number, right: number, bottom: number, left: number]

interface Geometry {
  outline: OutlinePart[]
  insets: Insets
}

interface Place {
  width: number
  height: number
  isFlippedAcross: boolean
  isFlippedDown: boolean
}

const SHADES = new Map([
  ['none', undefined],
  ['lighten', 0.4],
  ['lightenLess', 0.2],
  ['darkenLess', -0.2],
  ['darken', -0.4],
])

/** How many lines may still be drawn: browsers take some tenths of a second for so many. */
export interface Room {
  lines: number
}
export const newRoom = (): Room => ({ lines: 300_000 })
/** In lines: each path becomes elements of the page. */
const COST_OF_PATH = 20

/** The definitions lack it. */
const UP_ARROW = `<upArrow><avLst><gd name="adj1" fmla="val 50000"/><gd name="adj2" fmla="val 50000"/></avLst><gdLst>
  <gd name="maxAdj2" fmla="*/ 100000 h ss"/><gd name="a1" fmla="pin 0 adj1 100000"/><gd name="a2" fmla="pin 0 adj2 maxAdj2"/>
  <gd name="y2" fmla="*/ ss a2 100000"/><gd name="dx1" fmla="*/ w a1 200000"/><gd name="x1" fmla="+- hc 0 dx1"/>
  <gd name="x2" fmla="+- hc dx1 0"/><gd name="dy1" fmla="*/ x1 y2 wd2"/><gd name="y1" fmla="+- y2 0 dy1"/></gdLst>
  <rect l="x1" t="y1" r="x2" b="b"/><pathLst><path><moveTo><pt x="l" y="y2"/></moveTo><lnTo><pt x="hc" y="t"/></lnTo>
  <lnTo><pt x="r" y="y2"/></lnTo><lnTo><pt x="x2" y="y2"/></lnTo><lnTo><pt x="x2" y="b"/></lnTo><lnTo><pt x="x1" y="b"/></lnTo>
  <lnTo><pt x="x1" y="y2"/></lnTo><close/></path></pathLst></upArrow>`

const known = new Map<string, XmlNode>([['upArrow', readXml(UP_ARROW)]])

/** Reads only the one that is wanted: all together take long. Unknown shapes are boxes. */
function definitionOf(name: string): XmlNode {
  const before = known.get(name)
  if (before) return before
  const start = definitions.indexOf(`<${name}>`)
  const end = `</${name}>`
  const found = start < 0 ? undefined : readXml(definitions.slice(start, definitions.indexOf(end, start) + end.length))
  const definition = descend(found, 'pathLst') ? found! : definitionOf('rect')
  known.set(name, definition)
  return definition
}

export const boxOutline = (width: number, height: number): OutlinePart[] => [
  { path: `M0 0H${width}V${height}H0Z`, shade: 0, hasLine: true },
]

/** How a shape is drawn, and where its words stand. @param properties the element that tells its form */
export function readGeometry(properties: XmlNode | undefined, place: Place, given = newRoom()): Geometry {
  const { width, height } = place
  const drawn = descend(properties, 'custGeom')
  const named = descend(properties, 'prstGeom')
  const name = named?.attributes.prst ?? 'rect'
  if (!drawn && name === 'rect') return { outline: boxOutline(width, height), insets: [0, 0, 0, 0] }
  const shape = drawn ?? definitionOf(name)
  const lists = [descend(shape, 'avLst'), descend(named, 'avLst'), descend(shape, 'gdLst')]
  const valueOf = workOut(lists, width, height)
  const room = drawn ? given : newRoom()
  const outline: OutlinePart[] = []
  for (const path of childrenOf(descend(shape, 'pathLst'), 'path')) {
    if (room.lines <= 0) break
    const steps = path.children.slice(0, room.lines)
    room.lines -= steps.length + COST_OF_PATH
    const { fill = '', stroke, w, h } = path.attributes
    const scale = { across: scaleOf(width, w), down: scaleOf(height, h) }
    outline.push({
      path: drawSteps(steps, valueOf, scale),
      shade: SHADES.has(fill) ? SHADES.get(fill) : 0,
      hasLine: stroke !== 'false' && stroke !== '0',
    })
  }
  // a few draw their lines first, below what is filled
  outline.sort((one, other) => Number(one.shade === undefined) - Number(other.shade === undefined))
  return { outline, insets: insetsIn(descend(shape, 'rect'), valueOf, place) }
}

/** Pixels for each unit of a path, which may have measures of its own. */
const scaleOf = (size: number, own: string | undefined): number =>
  Number(own) > 0 ? size / Number(own) : 1 / UNITS_PER_PIXEL

const rounded = (value: number): number => (Number.isFinite(value) ? Math.round(value * 100) / 100 : 0)

const LETTERS = new Map([
  ['moveTo', 'M'],
  ['lnTo', 'L'],
  ['cubicBezTo', 'C'],
  ['quadBezTo', 'Q'],
  ['close', 'Z'],
])

function drawSteps(steps: XmlNode[], valueOf: ValueOf, scale: { across: number; down: number }): string {
  let [x, y] = [0, 0]
  const point = (): string => `${rounded(x * scale.across)} ${rounded(y * scale.down)}`
  const drawArc = ({ attributes }: XmlNode): string => {
    const [a, b] = [Math.abs(valueOf(attributes.wR)), Math.abs(valueOf(attributes.hR))]
    const [start, sweep] = [toRadians(valueOf(attributes.stAng)), toRadians(valueOf(attributes.swAng))]
    /** Angles are those that one sees; on the circle that was stretched to the ellipse it is another one. */
    const onCircle = (angle: number): number => {
      const gap = Math.atan2(a * Math.sin(angle), b * Math.cos(angle)) - angle
      return angle + Math.atan2(Math.sin(gap), Math.cos(gap))
    }
    const from = onCircle(start)
    const to = onCircle(start + Math.min(2 * Math.PI, Math.max(-2 * Math.PI, sweep)))
    const [middleX, middleY] = [x - a * Math.cos(from), y - b * Math.sin(from)]
    const radii = `${rounded(a * scale.across)} ${rounded(b * scale.down)}`
    // a whole round ends where it began, and would be nothing
    const halves = [(from + to) / 2, to].map((angle) => {
      ;[x, y] = [middleX + a * Math.cos(angle), middleY + b * Math.sin(angle)]
      return `A${radii} 0 0 ${sweep > 0 ? 1 : 0} ${point()}`
    })
    return halves.join('')
  }
  const drawStep = (step: XmlNode): string => {
    if (step.name === 'arcTo') return drawArc(step)
    const letter = LETTERS.get(step.name)
    if (!letter) return ''
    const points = childrenOf(step, 'pt')
      .slice(0, 3)
      .map(({ attributes }) => {
        ;[x, y] = [valueOf(attributes.x), valueOf(attributes.y)]
        return point()
      })
    return letter + points.join(' ')
  }
  return steps.map(drawStep).join('')
}

/** In pixels. Some programs write areas in which no letter has room. */
const LEAST_AREA = 4

function insetsIn(area: XmlNode | undefined, valueOf: ValueOf, place: Place): Insets {
  if (!area) return [0, 0, 0, 0]
  const side = (name: string): number => pixels(valueOf(area.attributes[name] ?? name))
  const [left, top, right, bottom] = [side('l'), side('t'), side('r'), side('b')]
  if (right - left < LEAST_AREA || bottom - top < LEAST_AREA) return [0, 0, 0, 0]
  const [before, after] = place.isFlippedAcross ? [place.width - right, left] : [left, place.width - right]
  const [above, below] = place.isFlippedDown ? [place.height - bottom, top] : [top, place.height - bottom]
  return [above, after, below, before]
}
