/** What fills shapes and pages, and the lines around them. */
import { blend, readColor, type Theme, tinted } from './colors'
import { childrenOf, descend, type XmlNode } from './xml'

/** Drawings are measured in these. */
export const UNITS_PER_PIXEL = 9525
export const pixels = (units: string | number | undefined): number => (Number(units) || 0) / UNITS_PER_PIXEL

/** Shares of the picture that are cut off. */
interface Crop {
  left: number
  top: number
  right: number
  bottom: number
}

export type Fill =
  | { kind: 'none' }
  | { kind: 'color'; color: string }
  | { kind: 'gradient'; stops: { at: number; color: string }[]; angle: number; isRound: boolean }
  | { kind: 'picture'; path: string; crop: Crop; opacity: number; isTiled: boolean }

export interface Line {
  color: string
  width: number
  dashes?: string
  startsWithArrow: boolean
  endsWithArrow: boolean
}

export interface Surroundings {
  theme: Theme
  /** Paths to which the ids of the part lead. */
  relations: ReadonlyMap<string, string>
  /** What fills the group of shapes in which this one lies: icons take it. */
  groupFill?: Fill
}

const share = (value?: string): number => (Number(value) || 0) / 100_000

/** What is cut off at both ends, less than nothing where the picture ends within the shape. */
function shownIn(cut: (string | undefined)[], frame: (string | undefined)[]): [start: number, end: number] {
  const [from = 0, to = 0, start = 0, end = 0] = [...cut, ...frame].map(share)
  const scale = (1 - from - to) / (1 - start - end || 1)
  return [from - start * scale, to - end * scale]
}

export function readPictureFill(blip: XmlNode, { relations }: Surroundings): Fill {
  const image = descend(blip, 'blip')
  const cut = descend(blip, 'srcRect')?.attributes ?? {}
  const frame = descend(blip, 'stretch', 'fillRect')?.attributes ?? {}
  /** What isn't cut off fills a frame of its own, which may reach beyond the shape. */
  const across = shownIn([cut.l, cut.r], [frame.l, frame.r])
  const down = shownIn([cut.t, cut.b], [frame.t, frame.b])
  const opacity = descend(image, 'alphaModFix')?.attributes.amt
  return {
    kind: 'picture',
    path: relations.get(image?.attributes['r:embed'] ?? '') ?? '',
    crop: { left: across[0], top: down[0], right: across[1], bottom: down[1] },
    opacity: opacity === undefined ? 1 : share(opacity),
    isTiled: descend(blip, 'tile') !== undefined,
  }
}

/** Undefined: the element doesn't say, and what stands above it decides. */
export function readFill(holder: XmlNode | undefined, around: Surroundings): Fill | undefined {
  const [fill] = childrenOf(holder, 'noFill', 'solidFill', 'gradFill', 'blipFill', 'pattFill', 'grpFill')
  if (!fill) return undefined
  if (fill.name === 'grpFill') return around.groupFill ?? { kind: 'none' }
  if (fill.name === 'blipFill') return readPictureFill(fill, around)
  if (fill.name === 'gradFill') {
    const stops = childrenOf(descend(fill, 'gsLst'), 'gs').flatMap((stop) => {
      const color = readColor(stop, around.theme)
      return color ? [{ at: share(stop.attributes.pos), color }] : []
    })
    const angle = Number(descend(fill, 'lin')?.attributes.ang) / 60_000 || 0
    const sorted = stops.toSorted((one, other) => one.at - other.at)
    return { kind: 'gradient', stops: sorted, angle, isRound: descend(fill, 'path') !== undefined }
  }
  const color = fill.name === 'pattFill' ? readPattern(fill, around.theme) : readColor(fill, around.theme)
  return color ? { kind: 'color', color } : { kind: 'none' }
}

/** Patterns are drawn as the colour that they have from afar: what is written on them stays readable. */
function readPattern({ attributes: { prst = '' }, children }: XmlNode, theme: Theme): string | undefined {
  const [front, back = '#ffffff'] = ['fgClr', 'bgClr'].map((name) =>
    readColor(
      children.find((one) => one.name === name),
      theme,
    ),
  )
  const [, percent] = /^pct(\d+)$/.exec(prst) ?? []
  const part = percent ? Number(percent) / 100 : prst.startsWith('dk') ? 0.6 : prst.startsWith('lt') ? 0.25 : 0.4
  return front && blend(front, back, part)
}

/** The same in parts of a shape that are lighter or darker than the rest. @param amount from -1, black, to 1, white */
export function shaded<Kind extends Fill>(fill: Kind, amount: number): Kind {
  if (fill.kind === 'color') return { ...fill, color: tinted(fill.color, amount) }
  if (fill.kind !== 'gradient') return fill
  return { ...fill, stops: fill.stops.map((stop) => ({ ...stop, color: tinted(stop.color, amount) })) }
}

const DASHES: Record<string, number[]> = {
  dash: [4, 3],
  sysDash: [3, 1],
  dot: [1, 3],
  sysDot: [1, 1],
  lgDash: [8, 3],
  dashDot: [4, 3, 1, 3],
  lgDashDot: [8, 3, 1, 3],
  sysDashDot: [3, 1, 1, 1],
}

/** @param given width and colour of the style that the shape refers to */
export function readLine(line: XmlNode | undefined, around: Surroundings, given?: Partial<Line>): Line | undefined {
  const fill = readFill(line, around)
  const [first] = fill?.kind === 'gradient' ? fill.stops : []
  const color = fill?.kind === 'color' ? fill.color : (first?.color ?? (fill ? undefined : given?.color))
  if (!color) return undefined
  const width = Math.max(0.75, line?.attributes.w ? pixels(line.attributes.w) : (given?.width ?? 1))
  const dashes = DASHES[descend(line, 'prstDash')?.attributes.val ?? '']
  const hasEnd = (name: string): boolean => (descend(line, name)?.attributes.type ?? 'none') !== 'none'
  return {
    color,
    width,
    dashes: dashes?.map((length) => length * width).join(' '),
    startsWithArrow: hasEnd('headEnd'),
    endsWithArrow: hasEnd('tailEnd'),
  }
}
