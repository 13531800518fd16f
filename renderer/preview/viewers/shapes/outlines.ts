/** The outlines of shapes: those with a name, and those that were drawn by hand. */
import { UNITS_PER_PIXEL } from '../office/fills'
import { childrenOf, descend, findAll, type XmlNode } from '../office/xml'

type Point = [x: number, y: number]

const polygon = (points: Point[]): string => `M${points.map((point) => point.join(' ')).join('L')}Z`

const star = (count: number, depth: number, w: number, h: number): string =>
  polygon(
    Array.from({ length: count * 2 }, (_, index): Point => {
      const angle = (index * Math.PI) / count
      const radius = index % 2 ? depth : 1
      return [w / 2 + (Math.sin(angle) * radius * w) / 2, h / 2 - (Math.cos(angle) * radius * h) / 2]
    }),
  )

const regular = (count: number, w: number, h: number): string =>
  polygon(
    Array.from({ length: count }, (_, index): Point => {
      const angle = (index * 2 * Math.PI) / count
      return [w / 2 + (Math.sin(angle) * w) / 2, h / 2 - (Math.cos(angle) * h) / 2]
    }),
  )

/** Corners in the order top left, top right, bottom right, bottom left. */
function rounded(w: number, h: number, [a, b, c, d]: [number, number, number, number], isCut = false): string {
  const corner = (radius: number, x: number, y: number): string =>
    radius === 0 ? '' : isCut ? `L${x} ${y}` : `A${radius} ${radius} 0 0 1 ${x} ${y}`
  return `M${a} 0H${w - b}${corner(b, w, b)}V${h - c}${corner(c, w - c, h)}H${d}${corner(d, 0, h - d)}V${a}${corner(a, a, 0)}Z`
}

const ellipse = (w: number, h: number, inset = 0): string => {
  const [x, y] = [w / 2 - inset, h / 2 - inset]
  return `M${inset} ${h / 2}A${x} ${y} 0 1 1 ${w - inset} ${h / 2}A${x} ${y} 0 1 1 ${inset} ${h / 2}Z`
}

/** An arc between two angles in degrees, clockwise from the right. */
function arc(w: number, h: number, from: number, to: number, rest: string): string {
  const at = (angle: number): string =>
    `${w / 2 + (Math.cos((angle * Math.PI) / 180) * w) / 2} ${h / 2 + (Math.sin((angle * Math.PI) / 180) * h) / 2}`
  const sweep = (((to - from) % 360) + 360) % 360
  return `M${at(from)}A${w / 2} ${h / 2} 0 ${sweep > 180 ? 1 : 0} 1 ${at(to)}${rest}`
}

/** A piece of a ring, as thick as `edge`. */
function ringPart({ w, h, s, set }: Measures): string {
  const [from, to] = [degrees(set(0, 108)), degrees(set(1, 0))]
  const edge = Math.min(0.5, set(2, 0.25)) * s
  const [a, b] = [w / 2 - edge, h / 2 - edge]
  const at = (angle: number): string =>
    `${w / 2 + Math.cos((angle * Math.PI) / 180) * a} ${h / 2 + Math.sin((angle * Math.PI) / 180) * b}`
  const isLong = (((to - from) % 360) + 360) % 360 > 180
  return arc(w, h, from, to, `L${at(to)}A${a} ${b} 0 ${isLong ? 1 : 0} 0 ${at(from)}Z`)
}

export interface Measures {
  w: number
  h: number
  /** The shorter side. */
  s: number
  /** The shape's own settings as shares, or what they are without. */
  set: (index: number, usual: number) => number
}

function arrow({ w, h, set }: Measures, isDouble = false): string {
  const [body, head] = [set(0, 0.5), Math.min(w / (isDouble ? 2 : 1), set(1, 0.5) * Math.min(w, h))]
  const [top, bottom] = [(h * (1 - body)) / 2, (h * (1 + body)) / 2]
  const tip: Point[] = [
    [w - head, 0],
    [w, h / 2],
    [w - head, h],
  ]
  const start: Point[] = isDouble
    ? [
        [head, bottom],
        [head, h],
        [0, h / 2],
        [head, 0],
        [head, top],
      ]
    : [
        [0, bottom],
        [0, top],
      ]
  return polygon([[w - head, top], ...tip, [w - head, bottom], ...start])
}

/** An outline of a shape that lies on its side. */
const turned =
  (outline: (measures: Measures) => string, isUp: boolean) =>
  (measures: Measures): string => {
    const { w, h } = measures
    const path = outline({ ...measures, w: h, h: w })
    return path.replaceAll(
      /(-?[\d.e-]+) (-?[\d.e-]+)/g,
      (_pair, x: string, y: string) => `${Number(y)} ${isUp ? h - Number(x) : Number(x)}`,
    )
  }

const mirrored =
  (outline: (measures: Measures) => string) =>
  (measures: Measures): string =>
    outline(measures).replaceAll(
      /(-?[\d.e-]+) (-?[\d.e-]+)/g,
      (_pair, x: string, y: string) => `${measures.w - Number(x)} ${y}`,
    )

function callout({ w, h, set }: Measures, usual: Point, body: string): string {
  const [x, y] = [w / 2 + set(0, usual[0]) * w, h / 2 + set(1, usual[1]) * h]
  const [dx, dy] = [(x - w / 2) / w, (y - h / 2) / h]
  if (Math.abs(dx) < 0.5 && Math.abs(dy) < 0.5) return body
  if (Math.abs(dy) > Math.abs(dx)) {
    const [from, to] = dx < 0 ? [w / 6, (w * 5) / 12] : [(w * 7) / 12, (w * 5) / 6]
    const side = dy < 0 ? 0 : h
    const ends: Point[] = [
      [from, side],
      [to, side],
    ]
    return `${body}${polygon([dy < 0 ? ends[0]! : ends[1]!, [x, y], dy < 0 ? ends[1]! : ends[0]!].toReversed() as Point[])}`
  }
  const [from, to] = dy < 0 ? [h / 6, (h * 5) / 12] : [(h * 7) / 12, (h * 5) / 6]
  const side = dx < 0 ? 0 : w
  return `${body}${polygon([
    [side, from],
    [x, y],
    [side, to],
  ])}`
}

const OUTLINES: Record<string, (measures: Measures) => string> = {
  roundRect: ({ w, h, s, set }) => {
    const r = Math.min(0.5, set(0, 0.16667)) * s
    return rounded(w, h, [r, r, r, r])
  },
  round1Rect: ({ w, h, s, set }) => rounded(w, h, [0, set(0, 0.16667) * s, 0, 0]),
  round2SameRect: ({ w, h, s, set }) => {
    const [top, bottom] = [set(0, 0.16667) * s, set(1, 0) * s]
    return rounded(w, h, [top, top, bottom, bottom])
  },
  round2DiagRect: ({ w, h, s, set }) => {
    const [one, other] = [set(0, 0.16667) * s, set(1, 0) * s]
    return rounded(w, h, [one, other, one, other])
  },
  snip1Rect: ({ w, h, s, set }) => rounded(w, h, [0, set(0, 0.16667) * s, 0, 0], true),
  snip2SameRect: ({ w, h, s, set }) => rounded(w, h, [set(0, 0.16667) * s, set(0, 0.16667) * s, 0, 0], true),
  snip2DiagRect: ({ w, h, s, set }) => rounded(w, h, [0, set(1, 0.16667) * s, 0, set(1, 0.16667) * s], true),
  octagon: ({ w, h, s, set }) => {
    const cut = set(0, 0.29289) * s
    return rounded(w, h, [cut, cut, cut, cut], true)
  },
  ellipse: ({ w, h }) => ellipse(w, h),
  triangle: ({ w, h, set }) =>
    polygon([
      [set(0, 0.5) * w, 0],
      [w, h],
      [0, h],
    ]),
  rtTriangle: ({ w, h }) =>
    polygon([
      [0, 0],
      [w, h],
      [0, h],
    ]),
  diamond: ({ w, h }) =>
    polygon([
      [w / 2, 0],
      [w, h / 2],
      [w / 2, h],
      [0, h / 2],
    ]),
  parallelogram: ({ w, h, s, set }) => {
    const slant = set(0, 0.25) * s
    return polygon([
      [slant, 0],
      [w, 0],
      [w - slant, h],
      [0, h],
    ])
  },
  trapezoid: ({ w, h, s, set }) => {
    const slant = set(0, 0.25) * s
    return polygon([
      [slant, 0],
      [w - slant, 0],
      [w, h],
      [0, h],
    ])
  },
  pentagon: ({ w, h }) => regular(5, w, h),
  hexagon: ({ w, h, s, set }) => {
    const cut = set(0, 0.25) * s
    return polygon([
      [cut, 0],
      [w - cut, 0],
      [w, h / 2],
      [w - cut, h],
      [cut, h],
      [0, h / 2],
    ])
  },
  heptagon: ({ w, h }) => regular(7, w, h),
  decagon: ({ w, h }) => regular(10, w, h),
  dodecagon: ({ w, h }) => regular(12, w, h),
  star4: ({ w, h, set }) => star(4, set(0, 0.125) * 2, w, h),
  star5: ({ w, h }) => star(5, 0.382, w, h),
  star6: ({ w, h }) => star(6, 0.577, w, h),
  star8: ({ w, h, set }) => star(8, set(0, 0.375) * 2, w, h),
  star12: ({ w, h, set }) => star(12, set(0, 0.375) * 2, w, h),
  star16: ({ w, h, set }) => star(16, set(0, 0.375) * 2, w, h),
  star24: ({ w, h, set }) => star(24, set(0, 0.375) * 2, w, h),
  star32: ({ w, h, set }) => star(32, set(0, 0.375) * 2, w, h),
  mathPlus: ({ w, h }) => cross(w, h, Math.min(w, h) * 0.38),
  plus: ({ w, h, s, set }) => cross(w, h, set(0, 0.25) * s),
  rightArrow: (measures) => arrow(measures),
  leftArrow: mirrored((measures) => arrow(measures)),
  upArrow: turned((measures) => arrow(measures), true),
  downArrow: turned((measures) => arrow(measures), false),
  leftRightArrow: (measures) => arrow(measures, true),
  upDownArrow: turned((measures) => arrow(measures, true), false),
  notchedRightArrow: (measures) => arrow(measures),
  stripedRightArrow: (measures) => arrow(measures),
  homePlate: ({ w, h, s, set }) => {
    const tip = set(0, 0.5) * s
    return polygon([
      [0, 0],
      [w - tip, 0],
      [w, h / 2],
      [w - tip, h],
      [0, h],
    ])
  },
  chevron: ({ w, h, s, set }) => {
    const tip = set(0, 0.5) * s
    return polygon([
      [0, 0],
      [w - tip, 0],
      [w, h / 2],
      [w - tip, h],
      [0, h],
      [tip, h / 2],
    ])
  },
  bentUpArrow: ({ w, h, s, set }) => {
    const [body, half, head] = [set(0, 0.25) * s, set(1, 0.25) * s, set(2, 0.25) * s]
    const tip = w - half
    return polygon([
      [0, h - body],
      [tip - body / 2, h - body],
      [tip - body / 2, head],
      [tip - half, head],
      [tip, 0],
      [w, head],
      [tip + body / 2, head],
      [tip + body / 2, h],
      [0, h],
    ])
  },
  corner: ({ w, h, s, set }) => {
    const [foot, side] = [set(0, 0.5) * s, set(1, 0.5) * s]
    return polygon([
      [0, 0],
      [side, 0],
      [side, h - foot],
      [w, h - foot],
      [w, h],
      [0, h],
    ])
  },
  halfFrame: ({ w, h, s, set }) => {
    const [top, side] = [set(0, 0.33333) * s, set(1, 0.33333) * s]
    return polygon([
      [0, 0],
      [w, 0],
      [w - (top * w) / h, top],
      [side, top],
      [side, h - (side * h) / w],
      [0, h],
    ])
  },
  flowChartTerminator: ({ w, h, s }) => rounded(w, h, [s / 2, s / 2, s / 2, s / 2]),
  flowChartManualOperation: ({ w, h }) =>
    polygon([
      [0, 0],
      [w, 0],
      [w * 0.8, h],
      [w * 0.2, h],
    ]),
  flowChartManualInput: ({ w, h }) =>
    polygon([
      [0, h / 5],
      [w, 0],
      [w, h],
      [0, h],
    ]),
  flowChartDocument: ({ w, h }) => `M0 0H${w}V${h * 0.8}C${w / 2} ${h * 0.8} ${w / 2} ${h * 1.1} 0 ${h * 0.93}Z`,
  donut: ({ w, h, s, set }) => ellipse(w, h) + ellipse(w, h, set(0, 0.25) * s),
  frame: ({ w, h, s, set }) => {
    const edge = set(0, 0.125) * s
    return `M0 0H${w}V${h}H0ZM${edge} ${edge}V${h - edge}H${w - edge}V${edge}Z`
  },
  can: ({ w, h, s, set }) => {
    const lid = (set(0, 0.25) * s) / 2
    return `M0 ${lid}A${w / 2} ${lid} 0 1 1 ${w} ${lid}V${h - lid}A${w / 2} ${lid} 0 0 1 0 ${h - lid}ZM0 ${lid}A${w / 2} ${lid} 0 0 0 ${w} ${lid}`
  },
  pie: ({ w, h, set }) => arc(w, h, degrees(set(0, 0)), degrees(set(1, 162)), `L${w / 2} ${h / 2}Z`),
  chord: ({ w, h, set }) => arc(w, h, degrees(set(0, 27)), degrees(set(1, 162)), 'Z'),
  arc: ({ w, h, set }) => arc(w, h, degrees(set(0, 162)), degrees(set(1, 0)), ''),
  blockArc: ringPart,
  moon: ({ w, h, set }) => `M${w} 0A${w} ${h / 2} 0 0 0 ${w} ${h}A${w * (1 - set(0, 0.5))} ${h / 2} 0 0 1 ${w} 0Z`,
  teardrop: ({ w, h }) =>
    `M0 ${h / 2}A${w / 2} ${h / 2} 0 0 1 ${w / 2} 0H${w}V${h / 2}A${w / 2} ${h / 2} 0 0 1 0 ${h / 2}Z`,
  heart: ({ w, h }) =>
    `M${w / 2} ${h / 4}C${w * 0.7} ${-h / 3} ${w * 1.5} ${h / 4} ${w / 2} ${h}C${-w / 2} ${h / 4} ${w * 0.3} ${-h / 3} ${w / 2} ${h / 4}Z`,
  cloud: ({ w, h }) => cloud(w, h),
  cloudCallout: ({ w, h }) => cloud(w, h),
  wedgeRectCallout: (measures) => callout(measures, [-0.20833, 0.625], rounded(measures.w, measures.h, [0, 0, 0, 0])),
  wedgeRoundRectCallout: (measures) => {
    const r = measures.set(2, 0.16667) * measures.s
    return callout(measures, [-0.20833, 0.625], rounded(measures.w, measures.h, [r, r, r, r]))
  },
  wedgeEllipseCallout: (measures) => callout(measures, [-0.20833, 0.625], ellipse(measures.w, measures.h)),
  leftBracket: ({ w, h }) => `M${w} 0Q0 0 0 ${Math.min(w, h / 2)}V${h - Math.min(w, h / 2)}Q0 ${h} ${w} ${h}`,
  rightBracket: ({ w, h }) => `M0 0Q${w} 0 ${w} ${Math.min(w, h / 2)}V${h - Math.min(w, h / 2)}Q${w} ${h} 0 ${h}`,
  bracketPair: ({ w, h, s, set }) => {
    const r = set(0, 0.16667) * s
    const turn = `A${r} ${r} 0 0 1`
    return `M${r} ${h}${turn} 0 ${h - r}V${r}${turn} ${r} 0M${w - r} 0${turn} ${w} ${r}V${h - r}${turn} ${w - r} ${h}`
  },
  bracePair: ({ w, h, s, set }) => {
    const r = set(0, 0.08333) * s
    const [turn, back] = [`A${r} ${r} 0 0 1`, `A${r} ${r} 0 0 0`]
    const left = `M${2 * r} ${h}${turn} ${r} ${h - r}V${h / 2 + r}${back} 0 ${h / 2}${back} ${r} ${h / 2 - r}V${r}${turn} ${2 * r} 0`
    return `${left}M${w - 2 * r} 0${turn} ${w - r} ${r}V${h / 2 - r}${back} ${w} ${h / 2}${back} ${w - r} ${h / 2 + r}V${h - r}${turn} ${w - 2 * r} ${h}`
  },
  leftBrace: ({ w, h }) => brace(w, h, w, 0),
  rightBrace: ({ w, h }) => brace(w, h, 0, w),
  line: ({ w, h }) => `M0 0L${w} ${h}`,
  bentConnector2: ({ w, h }) => `M0 0H${w}V${h}`,
  bentConnector3: ({ w, h, set }) => `M0 0H${set(0, 0.5) * w}V${h}H${w}`,
  bentConnector4: ({ w, h, set }) => `M0 0H${set(0, 0.5) * w}V${set(1, 0.5) * h}H${w}V${h}`,
  bentConnector5: ({ w, h, set }) => `M0 0H${set(0, 0.5) * w}V${set(1, 0.5) * h}H${set(2, 0.5) * w}V${h}H${w}`,
  curvedConnector2: ({ w, h }) => `M0 0Q${w} 0 ${w} ${h}`,
  curvedConnector3: ({ w, h, set }) => {
    const middle = set(0, 0.5) * w
    return `M0 0C${middle} 0 ${middle} 0 ${middle} ${h / 2}C${middle} ${h} ${middle} ${h} ${w} ${h}`
  },
}

/** Shapes that look like another one. */
const ALIKE: Record<string, string> = {
  straightConnector1: 'line',
  flowChartAlternateProcess: 'roundRect',
  flowChartDecision: 'diamond',
  flowChartConnector: 'ellipse',
  flowChartInputOutput: 'parallelogram',
  flowChartPreparation: 'hexagon',
  flowChartMagneticDisk: 'can',
  flowChartExtract: 'triangle',
  curvedConnector4: 'curvedConnector3',
  curvedConnector5: 'curvedConnector3',
}

/** Settings that are angles are counted in parts of 60,000. */
const degrees = (share: number): number => (share * 100_000) / 60_000

const cross = (w: number, h: number, cut: number): string =>
  `M${cut} 0H${w - cut}V${cut}H${w}V${h - cut}H${w - cut}V${h}H${cut}V${h - cut}H0V${cut}H${cut}Z`

const brace = (w: number, h: number, start: number, end: number): string =>
  `M${start} 0Q${w / 2} 0 ${w / 2} ${h * 0.08}V${h * 0.42}Q${w / 2} ${h / 2} ${end} ${h / 2}Q${w / 2} ${h / 2} ${w / 2} ${h * 0.58}V${h * 0.92}Q${w / 2} ${h} ${start} ${h}`

const cloud = (w: number, h: number): string => {
  const [x, y] = [w / 100, h / 100]
  return `M${10 * x} ${60 * y}C${-5 * x} ${50 * y} ${2 * x} ${28 * y} ${14 * x} ${30 * y}C${14 * x} ${8 * y} ${35 * x} ${2 * y} ${42 * x} ${14 * y}C${52 * x} ${-4 * y} ${72 * x} 0 ${75 * x} ${12 * y}C${92 * x} ${6 * y} ${100 * x} ${28 * y} ${92 * x} ${38 * y}C${106 * x} ${52 * y} ${98 * x} ${76 * y} ${84 * x} ${74 * y}C${80 * x} ${96 * y} ${58 * x} ${100 * y} ${50 * x} ${86 * y}C${36 * x} ${102 * y} ${18 * x} ${92 * y} ${20 * x} ${78 * y}C${8 * x} ${82 * y} ${2 * x} ${68 * y} ${10 * x} ${60 * y}Z`
}

/** The shape's name, or that of one that looks like it. */
export function presetOf(properties: XmlNode | undefined, w: number, h: number): { name: string; measures: Measures } {
  const preset = descend(properties, 'prstGeom')
  const name = preset?.attributes.prst ?? 'rect'
  const settings = childrenOf(descend(preset, 'avLst'), 'gd').map(({ attributes }) =>
    Number(attributes.fmla?.replace('val ', '')),
  )
  const set = (index: number, usual: number): number => {
    const setting = settings[index]
    return setting === undefined || Number.isNaN(setting) ? usual : setting / 100_000
  }
  return { name: ALIKE[name] ?? name, measures: { w, h, s: Math.min(w, h), set } }
}

/** The outline of a shape in pixels. Names that nobody drew yet are boxes. */
export function outlineOf(properties: XmlNode | undefined, w: number, h: number): string {
  const drawn = descend(properties, 'custGeom')
  if (drawn) return drawnOutline(drawn, w, h)
  const { name, measures } = presetOf(properties, w, h)
  return OUTLINES[name]?.(measures) ?? rounded(w, h, [0, 0, 0, 0])
}

function drawnOutline(drawn: XmlNode, w: number, h: number): string {
  return findAll(descend(drawn, 'pathLst'), 'path')
    .map((path) => {
      const factor = (size: number, own?: string): number => (Number(own) ? size / Number(own) : 1 / UNITS_PER_PIXEL)
      const [across, down] = [factor(w, path.attributes.w), factor(h, path.attributes.h)]
      let at: Point = [0, 0]
      const points = (step: XmlNode): string =>
        childrenOf(step, 'pt')
          .map(({ attributes: { x, y } }) => {
            at = [(Number(x) || 0) * across, (Number(y) || 0) * down]
            return at.join(' ')
          })
          .join(' ')
      return path.children
        .map((step) => {
          if (step.name === 'moveTo') return `M${points(step)}`
          if (step.name === 'lnTo') return `L${points(step)}`
          if (step.name === 'cubicBezTo') return `C${points(step)}`
          if (step.name === 'quadBezTo') return `Q${points(step)}`
          if (step.name === 'close') return 'Z'
          if (step.name !== 'arcTo') return ''
          const { wR, hR, stAng, swAng } = step.attributes
          const [a, b] = [(Number(wR) || 0) * across, (Number(hR) || 0) * down]
          const [start, sweep] = [stAng, swAng].map((angle) => ((Number(angle) || 0) / 60_000 / 180) * Math.PI) as [
            number,
            number,
          ]
          const [x, y] = [at[0] - a * Math.cos(start), at[1] - b * Math.sin(start)]
          // a whole round ends where it began, and would be nothing
          return [0.5, 1]
            .map((part) => {
              at = [x + a * Math.cos(start + sweep * part), y + b * Math.sin(start + sweep * part)]
              return `A${a} ${b} 0 0 ${sweep > 0 ? 1 : 0} ${at.join(' ')}`
            })
            .join('')
        })
        .join('')
    })
    .join('')
}
