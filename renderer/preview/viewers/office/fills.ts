/** What fills shapes and pages, and the lines around them. */
import { readColor, type Theme } from './colors'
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
}

const share = (value?: string): number => (Number(value) || 0) / 100_000

export function readPictureFill(blip: XmlNode, { relations }: Surroundings): Fill {
  const image = descend(blip, 'blip')
  const { l, t, r, b } = descend(blip, 'srcRect')?.attributes ?? {}
  const opacity = descend(image, 'alphaModFix')?.attributes.amt
  return {
    kind: 'picture',
    path: relations.get(image?.attributes['r:embed'] ?? '') ?? '',
    crop: { left: share(l), top: share(t), right: share(r), bottom: share(b) },
    opacity: opacity === undefined ? 1 : share(opacity),
    isTiled: descend(blip, 'tile') !== undefined,
  }
}

/** Undefined: the element doesn't say, and what stands above it decides. */
export function readFill(holder: XmlNode | undefined, around: Surroundings): Fill | undefined {
  const [fill] = childrenOf(holder, 'noFill', 'solidFill', 'gradFill', 'blipFill', 'pattFill')
  if (!fill) return undefined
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
  const color = readColor(fill.name === 'pattFill' ? descend(fill, 'fgClr') : fill, around.theme)
  return color ? { kind: 'color', color } : { kind: 'none' }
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
